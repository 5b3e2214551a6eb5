#include "engine/net/http.h"

#include <gtest/gtest.h>

#define CPPHTTPLIB_OPENSSL_SUPPORT
#include <httplib.h>

#include <thread>

#include "tests/support/certificate.h"
#include "tests/support/test_stage.h"

using namespace engine;
using namespace engine::net;

namespace {

// Goes on in small steps, so that real answers have the time to come, until there is a reply.
HttpReply Wait(TestStage& stage, const HttpRequest& request)
{
    std::optional<HttpReply> got;
    Send(request).Subscribe([&](const HttpReply& reply) { got = reply; }).AddTo(stage);
    for (int i = 0; i < 10'000 && !got; ++i) {
        stage.Frame(0.001);
        std::this_thread::sleep_for(1ms);
    }
    return got.value_or(HttpReply{.Error = "nothing came"});
}

template<class Server> struct Running {
    template<class... A> explicit Running(const A&... made) : server(made...)
    {
        server.Post("/echo", [](const httplib::Request& request, httplib::Response& reply) {
            reply.set_content(request.get_header_value("x-test") + request.body, "text/plain");
        });
        server.Get("/refused", [](const auto&, httplib::Response& reply) {
            reply.status = 400;
            reply.set_content("why", "text/plain");
        });
        port = server.bind_to_any_port("127.0.0.1");
        thread = std::thread([this] { server.listen_after_bind(); });
        while (!server.is_running()) std::this_thread::yield();
    }
    ~Running()
    {
        server.stop();
        thread.join();
    }
    std::string Address(const std::string& host = "127.0.0.1") const { return host + ":" + std::to_string(port); }

    Server server;
    int port = 0;
    std::thread thread;
};

}

TEST(Http, TellsAnswersRefusalsAndSilenceApart)
{
    TestStage stage;
    const Running<httplib::Server> there;
    const auto address = "http://" + there.Address();

    const std::string large(300'000, 'a');
    const auto echo = Wait(stage, {"POST", address + "/echo", {{"x-test", "hello "}}, large, 0, ""});
    EXPECT_EQ(echo.Outcome, HttpOutcome::Success) << echo.Error;
    EXPECT_EQ(echo.Body, "hello " + large);

    const auto refused = Wait(stage, {.Address = address + "/refused"});
    EXPECT_EQ(refused.Outcome, HttpOutcome::ProtocolError);
    EXPECT_EQ(refused.Status, 400);
    EXPECT_EQ(refused.Body, "why");

    const auto nobody = Wait(stage, {.Address = "http://127.0.0.1:1/"});
    EXPECT_EQ(nobody.Outcome, HttpOutcome::ConnectionError);
    EXPECT_EQ(nobody.Status, 0);
    EXPECT_NE(nobody.Error, "");
}

TEST(Http, TrustsOnlyTheKeyThatItWasGiven)
{
    TestStage stage;
    const Certificate made;
    const Running<httplib::SSLServer> there(made.certificate.c_str(), made.key.c_str());
    const auto address = "https://" + there.Address() + "/refused";

    EXPECT_EQ(Wait(stage, {.Address = address}).Outcome, HttpOutcome::ConnectionError);
    auto otherKey = made.publicKey;
    otherKey.back() = otherKey.back() == '0' ? '1' : '0';
    EXPECT_EQ(Wait(stage, {.Address = address, .PublicKey = otherKey}).Outcome, HttpOutcome::ConnectionError);
    EXPECT_EQ(Wait(stage, {.Address = address, .PublicKey = made.publicKey}).Body, "why");
}

TEST(Http, SendsNothingReadableToOthers)
{
    TestStage stage;
    for (const char* address : {"http://192.0.2.1/", "http://127.0.0.1@192.0.2.1/", "http://localhost.example/",
                                "ftp://127.0.0.1/", "file:///etc/hostname", "no address"}) {
        EXPECT_EQ(Wait(stage, {.Address = address}).Error, "Only https may leave this device") << address;
    }
}

TEST(Http, ServesWithinTheProcessInItsOwnTime)
{
    TestStage stage;
    int asked = 0;
    Serve("app://here", [&](const HttpRequest& request, const std::string& path) {
        ++asked;
        return LocalReply{path == "/nobody" ? 0 : 200, request.Body + path, request.Body == "slow" ? 3.0 : 0.0};
    });
    std::vector<std::string> got;
    const auto send = [&](const std::string& path, const std::string& body, double timeout) {
        return Send({.Address = "app://here" + path, .Body = body, .Timeout = timeout})
            .Subscribe([&](const HttpReply& reply) { got.push_back(reply.Error + reply.Body); });
    };
    send("/a", "", 10).Detach();
    send("/nobody", "", 10).Detach();
    send("/b", "slow", 2).Detach();
    send("/c", "slow", 10).Detach();
    const auto abandoned = send("/d", "slow", 10);
    EXPECT_EQ(asked, 5);
    EXPECT_TRUE(got.empty());  // never inside the call

    stage.Frames(2);
    EXPECT_EQ(got, (std::vector<std::string>{"/a", "Cannot connect to destination host"}));
    abandoned.Dispose();
    stage.Pass(4s);
    EXPECT_EQ(got.size(), 4u);
    EXPECT_EQ(got[2], "Request timeout");
    EXPECT_EQ(got.back(), "slow/c");
}
