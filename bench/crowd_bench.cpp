/*
 * Puts crowds of simulated players on real server processes and reports how these bear it: calls
 * and processor time per call, the longest wait beside a flood, and the cores and lost messages of
 * a process full of rooms. The servers are processes of their own, so that their processor time
 * can be told from that of the players, who live in this one. Each benchmark starts its servers,
 * then logs in the players or fills the rooms, and measures only after that.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <atomic>
#include <thread>

#include "engine/core/log.h"
#include "engine/net/messages.h"
#include "engine/net/tcp.h"
#include "game/data/server/account.h"
#include "game/data/server/follow.h"
#include "game/data/server/home_stage.h"
#include "game/data/server/run.h"
#include "service/rooms/room_service.h"
#include "tests/service/device.h"
#include "tests/service/own_server.h"
#include "tests/service/phone.h"
#include "tests/support/own_postgres.h"

// What crowds make of the services. Players and servers share this machine, so each tells besides what the servers
// themselves have taken of its cores.

using namespace Orvane;

namespace {

using Clock = std::chrono::steady_clock;
double Since(Clock::time_point begin) { return std::chrono::duration<double>(Clock::now() - begin).count(); }

// A player at home and on his runs, who asks again at once.
class Player {
public:
    // Logging in takes two steps that build on each other: the first gives the player's ID and a
    // session ticket, the second trades the ticket for the nonce. Both ID and nonce then stay in
    // the envelope for the calls to come.
    Player(std::uint16_t port, const std::string& secret) : _phone(port)
    {
        const auto reply = _phone.Post("/Account/api/LoginWithCustomID",
                                       ToJson(Accounts::LoginWithCustomIDRequest{Accounts::TitleID, secret, true}));
        const auto account = FromJson<Accounts::LoginWithCustomIDResult>(reply.Body);
        _envelope.BackendID = account.PlayerID;
        Call("Login", Server::LoginRequest{account.SessionTicket});
        _envelope.Nonce = FromJson<Server::LoginResponse>(_last.Body).Data->MetaData.Nonce;
    }

    // Six of ten calls only ask.
    bool Next()
    {
        // Calls 0, 3, 6 and 8 of each ten change something, and the other six ask for the follow
        // list. The changes are spread out, so that they mix with the questions instead of coming
        // in a row.
        switch (_count++ % 10) {
            case 0:
                return Call("UpdateHomeStage", Server::UpdateHomeStageRequest{"HST1000001"});
            case 3:
                return Call("Run", Server::RunRequest{.QuestID = "QST1001001"});
            case 6:
            case 8:
                return Call("UpdateProfile", Server::UpdateProfileRequest{"CHR1008001", "CHR1073002", "ソラ"});
            default:
                return Call("GetFollowAndFollowerList", Server::GetFollowAndFollowerListRequest{});
        }
    }

private:
    // ID and nonce stay the same from call to call, but each gets a new RequestID. The reply is
    // kept in _last only until the next call.
    template<class Asked> bool Call(const std::string& function, const Asked& asked)
    {
        _envelope.RequestID = Guid::NewGuid().ToString();
        _last = _phone.Post("/api/" + function, ToJson(Server::InEnvelope(_envelope, asked)));
        return _last.Status == 200;
    }

    Phone _phone;
    Server::ToServer _envelope;
    service::Reply _last;
    int _count = 0;
};

// Sixty-four players on so many processes that share a database.
void CrowdSharedCalls(benchmark::State& state)
{
    if (OwnPostgres::Programs().empty()) return state.SkipWithError("PostgreSQL isn't installed");
    constexpr int players = 64;
    constexpr double seconds = 8;
    // Commits don't wait for the disk, so that the services are measured and not the drive. The 50
    // connections are for the servers together, however many there are. The database is declared
    // before the servers and so ends after them.
    const OwnPostgres postgres({"synchronous_commit=off", "max_connections=50"});
    std::vector<std::unique_ptr<OwnServer>> servers;
    for (int i = 0; i < state.range(0); ++i) servers.push_back(std::make_unique<OwnServer>(postgres.Address()));
    std::vector<std::unique_ptr<Player>> all;
    // Players are dealt out in turn: with four servers, player 5 goes to server 1, and each server
    // gets 16.
    for (int i = 0; i < players; ++i)
        all.push_back(std::make_unique<Player>(servers[i % servers.size()]->Port, "phone " + std::to_string(i)));
    const auto taken = [&] {
        double sum = 0;
        for (const auto& server : servers) sum += SecondsOf(server->Process());
        return sum;
    };
    for (auto _ : state) {
        std::atomic<int> calls = 0, failures = 0;
        const auto before = taken();
        const auto begin = Clock::now();
        std::vector<std::thread> threads;
        for (auto& player : all) {
            // Each player belongs to one thread alone, so his envelope and count need no lock.
            // Only the two counters are shared, and they are atomic.
            threads.emplace_back([&, player = player.get()] {
                while (Since(begin) < seconds) ++(player->Next() ? calls : failures);
            });
        }
        for (auto& thread : threads) thread.join();
        // A call that has begun is still finished after the eight seconds, so the rate is taken
        // over the time that really passed.
        state.counters["calls/s"] = calls / Since(begin);
        state.counters["failures"] = failures.load();
        // Processor time of the servers together: 16 seconds for 8000 answered calls would be 2 ms
        // each.
        state.counters["server ms/call"] = (taken() - before) * 1000 / calls;
    }
}

// How long one player waits while another device asks on so many connections at once.
void CrowdCallsBesideAFlood(benchmark::State& state)
{
    // Declared before the server, so that the folder is removed only after the server has ended.
    const TemporaryFolder folder;
    const OwnServer server(folder.path);
    std::atomic<bool> isOver = false;
    std::vector<std::thread> threads;
    for (int i = 0; i < state.range(0); ++i) {
        // Each thread has a Phone of its own and logs in again as soon as it is answered, so there
        // are as many requests under way as threads.
        threads.emplace_back([&] {
            Phone phone(server.Port);
            const auto login = ToJson(Accounts::LoginWithCustomIDRequest{Accounts::TitleID, "flood", true});
            while (!isOver) phone.Post("/Account/api/LoginWithCustomID", login);
        });
    }
    // He logs in when the flood's threads have already been started, and his calls then go out one
    // at a time.
    Player player(server.Port, "phone");
    std::vector<double> waits;
    for (auto _ : state) {
        const auto begin = Clock::now();
        if (!player.Next()) state.SkipWithError("refused");
        waits.push_back(Since(begin));
    }
    // Has to come before the joins, since the threads run until they see it.
    isOver = true;
    for (auto& thread : threads) thread.join();
    state.counters["longest ms"] = std::ranges::max(waits) * 1000;
}

// A process with nothing but rooms, on any free port.
struct OwnRooms {
    // The child listens on port 0, which lets the system choose, and sends the chosen port back
    // through the pipe. Reading waits for that, so once the constructor is done the rooms can be
    // reached.
    OwnRooms()
    {
        int ends[2];
        if (pipe(ends) != 0) throw engine::IOException("no pipe");
        process = fork();
        // The child never returns from here, or it would go on to run the benchmarks a second
        // time.
        if (process == 0) Serve(ends[1]);
        if (read(ends[0], &port, sizeof port) != sizeof port) throw engine::IOException("no rooms");
    }
    ~OwnRooms()
    {
        // The child's loop has no end of its own, so it is killed, and then waited for, so that no
        // dead process is left behind.
        kill(process, SIGKILL);
        waitpid(process, nullptr, 0);
    }

    [[noreturn]] static void Serve(int to)
    {
        // If the benchmark dies without running its destructors, the system ends this process too.
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        engine::SetLogSink([](engine::LogLevel, std::string_view) {});  // all will leave at once
        // The ticket itself serves as the player's name, so the members need no account and no
        // login service.
        service::RoomService rooms([](const std::string& ticket) { return ticket; }, service::FindPlaces());
        rooms.Listen(0);
        const auto port = rooms.Port();
        if (write(to, &port, sizeof port) != sizeof port) _exit(1);
        for (auto last = Clock::now();;) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            const auto now = Clock::now();
            // The exchange also moves last on, so each tick gets the time since the one before,
            // however long the sleep really took.
            const std::chrono::duration<double> passed = now - std::exchange(last, now);
            rooms.Tick(passed.count(), std::chrono::milliseconds(4));
        }
    }

    pid_t process = 0;
    std::uint16_t port = 0;
};

// So many members in rooms of so many, each of whom tells the others ten times a second where he runs. The process that
// holds the rooms must not need a whole core.
void CrowdMembersInRooms(benchmark::State& state)
{
    using namespace engine::net;
    // 5000 and 4 mean 1250 rooms of four; 5000 and 1 mean as many rooms as members.
    const auto count = static_cast<std::size_t>(state.range(0)), together = static_cast<std::size_t>(state.range(1));
    const OwnRooms rooms;
    service::FindPlaces();  // this process needs as many files
    std::vector<std::unique_ptr<Link>> members;
    const engine::Bytes where(150);
    std::size_t heard = 0, said = 0, entered = 0;
    // Takes what has already arrived and doesn't wait for more. Only entries and shared messages
    // are counted.
    const auto hear = [&](Link& member) {
        while (const auto bytes = member.Receive()) {
            const auto report = UnpackReport(*bytes);
            entered += std::holds_alternative<RoomEntered>(report);
            heard += std::holds_alternative<Shared>(report);
        }
    };
    const auto say = [](Link& member, engine::net::Request request) {
        member.Send(Pack(std::move(request)));
        member.Send(Pack(engine::net::Request(Away{60'000})));  // until all are there
    };
    const auto enter = [&](bool areHosts) {  // before their guests
        const auto before = entered;
        std::size_t asked = 0;
        for (std::size_t i = 0; i < count; ++i) {
            // The first of each group is its host. In rooms of four, member 4 creates room "1",
            // and 5, 6 and 7 join it.
            if ((i % together == 0) != areHosts) continue;
            const auto name = std::to_string(i / together);
            areHosts ? say(*members[i], CreateRoom{.Name = name}) : say(*members[i], JoinRoom{.Name = name});
            ++asked;
        }
        // Goes on as soon as the last one is in, and gives up after 1000 rounds of at least 10 ms.
        for (int left = 1000; entered < before + asked && left > 0; --left) {
            for (const auto& member : members) hear(*member);
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
    };
    for (std::size_t i = 0; i < count; ++i) {
        members.push_back(ConnectTcp("127.0.0.1", rooms.port));
        say(*members.back(), Hello{.Ticket = "P" + std::to_string(i)});
        // A short rest after each hundred lets the other process keep up with the new connections.
        if (i % 100 == 0) std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
    enter(true);
    // In rooms of one there are no guests, and this returns at once.
    enter(false);
    // The messages expected below are reckoned from full rooms, so one missing member would make
    // that number wrong.
    if (entered != count) return state.SkipWithError("not all got in");

    constexpr double seconds = 10;
    heard = 0;
    for (auto _ : state) {
        const auto before = SecondsOf(rooms.process);
        const auto begin = Clock::now();
        for (int beat = 0; Since(begin) < seconds; ++beat) {  // a tenth of them at a time
            // With 5000 members, 500 speak in each beat of 10 ms. Each one's turn comes again
            // after ten beats, ten times a second, which makes 50,000 messages a second.
            for (std::size_t i = beat % 10; i < count; i += 10) {
                members[i]->Send(Pack(Request(Share{Receivers::Others, where})));
                ++said;
                hear(*members[i]);
            }
            // Waits for a moment counted from the beginning, so a beat that was late is made up
            // for and doesn't delay the rest.
            std::this_thread::sleep_until(begin + (beat + 1) * std::chrono::milliseconds(10));
        }
        state.counters["said/s"] = static_cast<double>(said) / Since(begin);
        // Processor seconds for each second that passed: 6 in 10 seconds are 0.6 of a core.
        state.counters["cores"] = (SecondsOf(rooms.process) - before) / Since(begin);
    }
    // Each message goes to the others in the room: three in a room of four, nobody in a room of
    // one.
    const auto expected = said * (together - 1);
    // Messages still on their way get some seconds to arrive before they count as lost.
    for (int left = 500; heard < expected && left > 0; --left) {
        for (const auto& member : members) hear(*member);
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    state.counters["lost"] = static_cast<double>(expected - heard);
}

// One iteration is enough, since the loops of these two last 8 and 10 seconds by themselves.
BENCHMARK(CrowdSharedCalls)->Arg(1)->Arg(2)->Arg(4)->Iterations(1)->Unit(benchmark::kSecond);
BENCHMARK(CrowdMembersInRooms)->Args({5000, 1})->Args({5000, 4})->Iterations(1)->Unit(benchmark::kSecond);
BENCHMARK(CrowdCallsBesideAFlood)->Arg(20)->Arg(200)->Iterations(300)->Unit(benchmark::kMillisecond);

}
