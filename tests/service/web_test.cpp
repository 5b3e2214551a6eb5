#include <curl/curl.h>
#include <gmock/gmock.h>

#include <thread>

#include "engine/core/encoding.h"
#include "game/data/server/home_stage.h"
#include "service/web/serve.h"
#include "tests/service/device.h"
#include "tests/support/temporary_folder.h"

using namespace Orvane;

namespace {

// A game of another process, as the services see it.
class Phone {
public:
    explicit Phone(std::uint16_t port) : _base("http://127.0.0.1:" + std::to_string(port)), _curl(curl_easy_init()) {}
    ~Phone() { curl_easy_cleanup(_curl); }
    Phone(const Phone&) = delete;

    service::Reply Post(const std::string& path, const std::string& body, const char* header = "Accept: */*")
    {
        service::Reply reply;
        auto* headers = curl_slist_append(nullptr, "Content-Type: application/json");
        headers = curl_slist_append(headers, "Expect:");  // no waiting for leave to send
        headers = curl_slist_append(headers, header);
        curl_easy_setopt(_curl, CURLOPT_URL, (_base + path).c_str());
        curl_easy_setopt(_curl, CURLOPT_HTTPHEADER, headers);
        curl_easy_setopt(_curl, CURLOPT_POSTFIELDSIZE, static_cast<long>(body.size()));
        curl_easy_setopt(_curl, CURLOPT_COPYPOSTFIELDS, body.c_str());
        curl_easy_setopt(_curl, CURLOPT_WRITEDATA, &reply.Body);
        curl_easy_setopt(
            _curl, CURLOPT_WRITEFUNCTION, +[](char* data, size_t, size_t size, std::string* to) {
                to->append(data, size);
                return size;
            });
        long status = 0;
        if (curl_easy_perform(_curl) == CURLE_OK) curl_easy_getinfo(_curl, CURLINFO_RESPONSE_CODE, &status);
        curl_slist_free_all(headers);
        reply.Status = static_cast<int>(status);
        return reply;
    }

private:
    std::string _base;
    CURL* _curl;
};

}

TEST(Web, TwentyPlayersAtOnceLoseNoWrite)
{
    const TemporaryFolder folder;
    service::WebServer server({.Services = TestSettings(folder.path)});
    std::thread running([&] { server.Run(); });

    constexpr int players = 20;
    constexpr int rounds = 15;
    std::vector<std::string> outcomes(players);
    std::vector<std::thread> phones;
    for (int i = 0; i < players; ++i) {
        phones.emplace_back([&, i] {
            Phone phone(server.Port());
            const auto secret = "phone " + std::to_string(i);
            auto reply = phone.Post("/Account/api/LoginWithCustomID",
                                    ToJson(Accounts::LoginWithCustomIDRequest{Accounts::TitleID, secret, true}));
            if (reply.Status != 200) return void(outcomes[i] = reply.Body);
            const auto account = FromJson<Accounts::LoginWithCustomIDResult>(reply.Body);

            Server::ToServer envelope;
            envelope.BackendID = account.PlayerID;
            const auto call = [&](const std::string& function, const auto& asked) {
                envelope.RequestID = Guid::NewGuid().ToString();
                reply = phone.Post("/api/" + function, ToJson(Server::InEnvelope(envelope, asked)));
                return reply.Status == 200;
            };
            if (!call("Login", Server::LoginRequest{account.SessionTicket})) return void(outcomes[i] = reply.Body);
            envelope.Nonce = FromJson<Server::LoginResponse>(reply.Body).Data->MetaData.Nonce;
            for (int round = 0; round < rounds; ++round) {
                const auto stage = Server::UpdateHomeStageRequest{"HST1000001"};
                if (!call("UpdateHomeStage", stage)) return void(outcomes[i] = reply.Body);
            }
            outcomes[i] = account.PlayerID;
        });
    }
    for (auto& phone : phones) phone.join();
    server.Stop();
    running.join();

    service::Services services(TestSettings(folder.path));
    for (int i = 0; i < players; ++i) {
        Device device{services};
        const auto data = device.Start("phone " + std::to_string(i)).Data;
        EXPECT_EQ(device.player, outcomes[i]);
        ASSERT_TRUE(data);
        EXPECT_EQ(data->HomeStage.SelectedStageID, "HST1000001");
        const auto& mission = *std::ranges::find(data->Missions, "MIS1000005", &UserMission::ID);
        EXPECT_GT(mission.Progress, 0);
    }
}

TEST(Web, TakesInNoMoreThanARequestCanHold)
{
    service::WebServer server({.Services = TestSettings()});
    std::thread running([&] { server.Run(); });
    const auto login = ToJson(Accounts::LoginWithCustomIDRequest{Accounts::TitleID, "phone", true});
    const auto packed = engine::FromHex(
        "1f8b0800000000000203ab560ac92cc949f57451b2520af68e0c730cf50951d251722e2d2ec9cf058b1664e4e7"
        "a582848a52134b521d9393f34bf34a94ac4a8a4a536b018e431fd43e000000");
    const auto post = [&](const std::string& body, const char* header) {
        return Phone(server.Port()).Post("/Account/api/LoginWithCustomID", body, header);
    };
    EXPECT_EQ(post(login, "Accept: */*").Status, 200);
    for (const auto& refused :
         {post(std::string(2 << 20, ' '), "Accept: */*"), post(login, "Transfer-Encoding: chunked"),
          post({packed.begin(), packed.end()}, "Content-Encoding: gzip")}) {
        EXPECT_EQ(refused.Status, 400);
        EXPECT_THAT(refused.Body, testing::HasSubstr("11002"));
    }
    server.Stop();
    running.join();
}
