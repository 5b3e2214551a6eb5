/*
 * Exercises Send against a real server on this machine, over plain and encrypted connections, and
 * against a handler inside the process. Replies arrive while the stage passes frames, so Wait
 * keeps it going until one has come. The tests tell the outcomes apart: an answer, a refusal with
 * its status, and no connection at all.
 */
#include "engine/web/http.h"

#include <gtest/gtest.h>

#include <thread>

#include "tests/support/certificate.h"
#include "tests/support/services_elsewhere.h"
#include "tests/support/test_stage.h"

using namespace engine;
using namespace engine::net;

namespace {

// Goes on in small steps, so that real answers have the time to come, until there is a reply.
HttpReply Wait(TestStage& stage, const HttpRequest& request)
{
    std::optional<HttpReply> got;
    Send(request).Subscribe([&](const HttpReply& reply) { got = reply; }).AddTo(stage);
    // Each round passes a millisecond on the stage and sleeps at least as long in real time, so a
    // missing reply ends the wait after ten seconds or more, with an error text the tests can
    // show.
    for (int i = 0; i < 10'000 && !got; ++i) {
        stage.Frame(0.001);
        std::this_thread::sleep_for(1ms);
    }
    return got.value_or(HttpReply{.Error = "nothing came"});
}

}

TEST(Http, TellsAnswersRefusalsAndSilenceApart)
{
    const ServicesElsewhere there;
    TestStage stage;
    const auto address = "http://" + there.Address();
    const std::string asked = R"({"TitleID": "SKYVAULT", "CustomID": "a new device", "CreateAccount": true})";

    const auto answer =
        Wait(stage, {.Method = "POST", .Address = address + "/Account/api/LoginWithCustomID", .Body = asked});
    EXPECT_EQ(answer.Outcome, HttpOutcome::Success) << answer.Error;
    EXPECT_NE(answer.Body.find("SessionTicket"), std::string::npos);

    const auto refused = Wait(stage, {.Method = "POST", .Address = address + "/api/Nothing"});
    EXPECT_EQ(refused.Outcome, HttpOutcome::ProtocolError);
    EXPECT_EQ(refused.Status, 400);
    EXPECT_NE(refused.Body.find("11002"), std::string::npos);

    const auto ask = [&] { return Send({.Method = "POST", .Address = address + "/api/Nothing"}).Subscribe(); };
    // One request is given up before any frame has passed, the next after one frame, when it may
    // already be under way. Neither may disturb the request that follows.
    ask().Dispose();
    const auto begun = ask();
    stage.Frame();
    begun.Dispose();

    // Nothing is expected to listen on port 1. Without an answer there is no status, so it stays 0
    // and only the error text tells what happened.
    const auto nobody = Wait(stage, {.Address = "http://127.0.0.1:1/"});
    EXPECT_EQ(nobody.Outcome, HttpOutcome::ConnectionError);
    EXPECT_EQ(nobody.Status, 0);
    EXPECT_NE(nobody.Error, "");
    ask().Detach();  // still on its way when the engine ends
}

TEST(Http, TrustsOnlyWhomItWasToldTo)
{
    const Certificate made, another;
    const ServicesElsewhere there({made.certificate, made.key, ""});
    TestStage stage;
    const auto address = "https://" + there.Address() + "/";
    const auto otherName = "https://localhost:" + std::to_string(there.server.Port()) + "/";

    // No authority given, the authority of a different certificate, and the right authority under
    // another host name: each has to fail before there is any HTTP answer.
    for (const auto& refused : {HttpRequest{.Address = address},
                                {.Address = address, .Authority = another.certificate},
                                {.Address = otherName, .Authority = made.certificate}}) {
        const auto reply = Wait(stage, refused);
        EXPECT_EQ(reply.Outcome, HttpOutcome::ConnectionError);
        EXPECT_NE(reply.Error.find("SSL"), std::string::npos) << reply.Error;
    }
    auto otherKey = made.publicKey;
    // Changes just the last character, and to one that surely differs, so a comparison of only
    // part of the key would be noticed.
    otherKey.back() = otherKey.back() == '0' ? '1' : '0';
    EXPECT_EQ(Wait(stage, {.Address = address, .PublicKey = otherKey}).Outcome, HttpOutcome::ConnectionError);
    // ProtocolError is the good case here: the server refused the path, which it can do only once
    // the encrypted connection stands. The key alone is enough, without an authority, and so is
    // the authority without the key.
    EXPECT_EQ(Wait(stage, {.Address = address, .PublicKey = made.publicKey}).Outcome, HttpOutcome::ProtocolError);
    EXPECT_EQ(Wait(stage, {.Address = address, .Authority = made.certificate}).Outcome, HttpOutcome::ProtocolError);
}

TEST(Http, SendsNothingReadableToOthers)
{
    TestStage stage;
    // What counts is the real host: text before an @ is only a user name, and a name that merely
    // begins with localhost is another host. The ftp address shows that the loopback doesn't
    // excuse other schemes.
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
        // A status of 0 plays a host that can't be reached; the last value is the delay of the
        // reply in seconds.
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
    // The handler gave "/nobody" a body too, but only the error text arrives: without a connection
    // the body is dropped.
    EXPECT_EQ(got, (std::vector<std::string>{"/a", "Cannot connect to destination host"}));
    abandoned.Dispose();
    // Of the replies due after 3 seconds, "/b" runs into its timeout at 2 and "/c" arrives at 3.
    // "/d" was given up, so four entries remain, in that order.
    stage.Pass(4s);
    EXPECT_EQ(got.size(), 4u);
    EXPECT_EQ(got[2], "Request timeout");
    EXPECT_EQ(got.back(), "slow/c");
}
