/*
 * Checks the web service from its settings up to live traffic. Settings and the minute report are
 * tested by direct calls, the server over loopback sockets, and the queue of turns without any
 * server. A running server occupies a thread of its own, so whoever starts one has to stop it
 * first and join that thread afterwards. Valid traffic comes from phones that log in and keep
 * writing, invalid or slow traffic from bytes put together by hand.
 */
#include <arpa/inet.h>
#include <fcntl.h>
#include <gmock/gmock.h>

#include <thread>

#include "engine/core/files.h"
#include "engine/core/text.h"
#include "engine/net/tcp_stream.h"
#include "game/data/server/home_stage.h"
#include "service/web/minutes.h"
#include "service/web/serve.h"
#include "service/web/turns.h"
#include "tests/service/device.h"
#include "tests/service/phone.h"
#include "tests/support/temporary_folder.h"

using namespace Orvane;

TEST(Web, SaysWhatItsOwnerCanMend)
{
    // The key file exists but is empty, so the last case can complain of nothing but the missing
    // certificate, and its message has to name that path.
    const TemporaryFolder folder;
    const std::string file = folder.path + "/a.pem", none = folder.path + "/none.pem";
    engine::WriteFile(file, "");
    const struct {
        service::ServeSettings settings;
        std::string says;
    } cases[] = {{{.Port = 65535}, "up to 65534"},
                 {{.Tls = {.Key = file}}, "belong together"},
                 {{.Tls = {.Certificate = file}}, "belong together"},
                 {{.Tls = {.Certificate = none, .Key = file}}, "There is no file \"" + none}};
    for (const auto& [settings, says] : cases) {
        try {
            service::Check(settings);
            ADD_FAILURE() << says;
        } catch (const engine::Exception& error) {
            EXPECT_THAT(error.Message(), testing::HasSubstr(says));
        }
    }
    // The highest port that passes; the first case above shows that one more is refused.
    EXPECT_NO_THROW(service::Check({.Port = 65534}));
}

TEST(Web, TellsOnceAMinuteWhatHasChanged)
{
    using namespace std::chrono_literals;
    service::Minutes minutes;
    // 61 seconds ahead, so a whole minute has gone by since the object was made. This first call
    // is silent because nothing has happened, yet it starts the next minute: the call 30 seconds
    // later stays silent although the numbers have changed.
    auto now = service::Minutes::Clock::now() + 61s;
    EXPECT_EQ(minutes.Tell(now, 0, 0), "");
    minutes.Count(12ms, false);
    minutes.Count(3ms, true);
    EXPECT_EQ(minutes.Tell(now + 30s, 2, 1), "");
    // The slowest call is the maximum of 12 and 3 ms, and the error belongs to the quicker one.
    // Telling resets both figures, so a minute later the line differs once more with 0 ms and 0
    // errors. At 180 seconds it would be the same line again and is left out.
    EXPECT_EQ(minutes.Tell(now + 60s, 2, 1), "2 players, 1 rooms, slowest call 12 ms, 1 errors");
    EXPECT_EQ(minutes.Tell(now + 120s, 2, 1), "2 players, 1 rooms, slowest call 0 ms, 0 errors");
    EXPECT_EQ(minutes.Tell(now + 180s, 2, 1), "");
}

TEST(Web, TwentyPlayersAtOnceLoseNoWrite)
{
    const TemporaryFolder folder;
    service::WebServer server({.Services = TestSettings(folder.path)});
    std::thread running([&] { server.Run(); });

    constexpr int players = 20;
    constexpr int rounds = 15;
    // Sized before the threads start and never resized. Each thread writes its own element alone,
    // which is why no lock is needed.
    std::vector<std::string> outcomes(players);
    std::vector<std::thread> phones;
    for (int i = 0; i < players; ++i) {
        // The index is captured by value, since the loop goes on changing it while the threads
        // run.
        phones.emplace_back([&, i] {
            Phone phone(server.Port());
            const auto secret = "phone " + std::to_string(i);
            auto reply = phone.Post("/Account/api/LoginWithCustomID",
                                    ToJson(Accounts::LoginWithCustomIDRequest{Accounts::TitleID, secret, true}));
            // Stores the server's answer and leaves the thread. The comparison with the player's
            // ID at the end then fails and prints that answer.
            if (reply.Status != 200) return void(outcomes[i] = reply.Body);
            const auto account = FromJson<Accounts::LoginWithCustomIDResult>(reply.Body);

            Server::ToServer envelope;
            envelope.BackendID = account.PlayerID;
            // Uses the shared envelope by reference: a nonce set after the login goes along with
            // the later calls, while the request ID is new for each call.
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
    // The order matters: the phones finish their calls while the server still answers, then it is
    // stopped, and its thread has ended before the folder is opened a second time below.
    for (auto& phone : phones) phone.join();
    server.Stop();
    running.join();

    // Fresh services on the same folder, so the checks see what was stored there and not what the
    // server held in memory.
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

// What others send by hand: every connection is one of theirs.
struct Strangers : testing::Test {
    // Declared before the thread, because members are built in this order and the thread uses the
    // server at once.
    service::WebServer server{{.Services = TestSettings(), .Places = 500}};
    std::thread running{[this] { server.Run(); }};
    const std::string login = ToJson(Accounts::LoginWithCustomIDRequest{Accounts::TitleID, "phone", true});

    ~Strangers() override
    {
        // Without the stop, join would wait for a Run that goes on; without the join, destroying a
        // running std::thread would terminate the program.
        server.Stop();
        running.join();
    }

    std::unique_ptr<engine::net::TcpStream> Connect() const
    {
        const int socket = ::socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in to{.sin_family = AF_INET, .sin_port = htons(server.Port()), .sin_addr = {htonl(INADDR_LOOPBACK)}};
        EXPECT_EQ(connect(socket, reinterpret_cast<const sockaddr*>(&to), sizeof to), 0);
        // Set after connecting: a non-blocking connect may return before the connection stands,
        // which the check above would take for a failure.
        fcntl(socket, F_SETFL, O_NONBLOCK);
        return std::make_unique<engine::net::TcpStream>(socket);
    }
    // Everything that comes back until the connection ends, or so many replies.
    static std::string Listen(engine::net::TcpStream& stream, int replies = 1000)
    {
        const auto text = [&] { return std::string(stream.Incoming.begin(), stream.Incoming.end()); };
        // Gives up after 5000 rounds of at least a millisecond, so a silent server fails the test
        // instead of hanging it.
        for (int i = 0; i < 5000 && !stream.IsBroken(); ++i) {
            stream.Push();
            stream.Pull();
            const auto got = text();
            // Splitting gives one piece more than there are replies: three replies make four
            // pieces. The closing brace shows that the body of the last one has arrived too.
            if (static_cast<int>(engine::Split(got, "HTTP/1.1 ").size()) > replies && got.back() == '}') break;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return text();
    }
    std::string Post(const std::string& head, const std::string& body) const
    {
        // The head brings the line end of each of its headers; the one added here is the empty
        // line before the body.
        return "POST /Account/api/LoginWithCustomID HTTP/1.1\r\n" + head + "\r\n" + body;
    }
    std::string Sized(const std::string& body) const
    {
        return Post("Content-Length: " + std::to_string(body.size()) + "\r\n", body);
    }
};

TEST_F(Strangers, AreRefusedWhateverTheySendInsteadOfARequest)
{
    const auto size = "Content-Length: " + std::to_string(login.size()) + "\r\n";
    // Among them are lengths that are missing, negative, too big for 64 bits or given twice. Two
    // bodies or headers are merely too long.
    const std::string cases[] = {
        "GET / HTTP/1.1\r\n\r\n",
        "\r\n\r\n",
        std::string(20'000, '\x16'),
        Post("", login),
        Post("Content-Length: -1\r\n", login),
        Post("Content-Length: 99999999999999999999\r\n", login),
        Post("Content-Length: 2000000\r\n", std::string(2'000'000, ' ')),
        Post(size + size, login),
        Post(size + "no header\r\n", login),
        Post(size + "Transfer-Encoding: chunked\r\n", login),
        Post(size + "Content-Encoding: gzip\r\n", login),
        Post(size + "X: " + std::string(20'000, 'x') + "\r\n", login),
    };
    for (const auto& sent : cases) {
        const auto stream = Connect();
        stream->Send(engine::BytesOf(sent));
        const auto reply = Listen(*stream);
        EXPECT_TRUE(reply.starts_with("HTTP/1.1 400 ")) << sent.substr(0, 200) << reply;
        EXPECT_THAT(reply, testing::HasSubstr("11002"));
        // Two pieces mean exactly one reply: what follows the refused part must not be answered as
        // a further request.
        EXPECT_EQ(engine::Split(reply, "HTTP/1.1").size(), 2u) << reply;
        EXPECT_TRUE(stream->IsBroken());
    }
}

TEST_F(Strangers, KeepNobodyWaiting)
{
    const auto last = Post("Connection: close\r\nContent-Length: " + std::to_string(login.size()) + "\r\n", login);
    std::vector<std::unique_ptr<engine::net::TcpStream>> slow;
    // 600 connections for 500 places. Even ones send nothing, odd ones the first i % 200 bytes, so
    // number 599 stops after 199 bytes and is completed further down from there.
    for (int i = 0; i < 600; ++i) {
        slow.push_back(Connect());
        if (i % 2) slow.back()->Send(engine::BytesOf(last.substr(0, i % 200)));
    }
    const auto stream = Connect();
    // Three requests in one go, the last with a broken body. The answers must come in the same
    // order, and the bad one must not spoil the two before it.
    stream->Send(engine::BytesOf(Sized(login) + Sized(login) + Sized("{")));
    const auto replies = engine::Split(Listen(*stream, 3), "HTTP/1.1 ");
    ASSERT_EQ(replies.size(), 4u);
    EXPECT_TRUE(replies[1].starts_with("200 "));
    EXPECT_TRUE(replies[2].starts_with("200 "));
    EXPECT_TRUE(replies[3].starts_with("400 "));

    // Who was only slow gets his answer too.
    slow.back()->Send(engine::BytesOf(last.substr(599 % 200)));
    EXPECT_TRUE(Listen(*slow.back()).starts_with("HTTP/1.1 200 "));
    EXPECT_TRUE(slow.back()->IsBroken());
}

TEST(Turns, AreTakenByPlayersHoweverManyConnectionsTheyHave)
{
    service::Services services(TestSettings());
    Device anna{services};
    Device ben{services};
    anna.Start("anna's device");
    ben.Start("ben's device");
    service::Turns<std::string> turns;
    // The second argument names whose turn the request should use up. All requests come from one
    // address, so that players are told apart by who they are.
    const auto ask = [&](service::Request request, const std::string& what) {
        request.From = "10.0.0.1";
        turns.Add(services.WhoAsks(request), what);
    };
    const auto stage = Server::UpdateHomeStageRequest{"HST1000001"};
    for (int i = 0; i < 3; ++i) ask(anna.Pack("/api/UpdateHomeStage", stage), "anna");
    for (int i = 0; i < 2; ++i) {
        // Ben's own request, but with 20,000 spaces added to its body, is charged to the address
        // and not to Ben, as is a login that names nobody.
        auto dear = ben.Pack("/api/UpdateHomeStage", stage);
        dear.Body.append(20'000, ' ');
        ask(dear, "from 10.0.0.1");
        ask({.Path = "/Account/api/LoginWithCustomID", .Body = "{}"}, "from 10.0.0.1");
    }
    ask({.Path = "/Account/api/GetTime", .Headers = {{Accounts::TicketHeader, ben.ticket}}, .Body = "{}"}, "ben");
    std::vector<std::string> order;
    while (const auto next = turns.Next()) order.push_back(*next);
    // Each asker gets one turn per round: Anna, the address and Ben, then Anna and the address
    // twice more, then the address alone with its fourth. Ben's single request is third although
    // it was added last.
    EXPECT_THAT(order, testing::ElementsAre("anna", "from 10.0.0.1", "ben", "anna", "from 10.0.0.1", "anna",
                                            "from 10.0.0.1", "from 10.0.0.1"));
}
