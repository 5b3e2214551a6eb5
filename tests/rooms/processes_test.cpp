/*
 * Runs the room service in the test process and forks four games that reach it over TCP, to see
 * that real processes agree on one order of messages. Each game meets the others, raises 20 events
 * and waits for the loss of the first, which kills itself; a last change to the room ends the
 * play. What a child heard goes through a pipe to the parent, which ticks the service until the
 * children have ended and then compares the texts.
 */
#include <gmock/gmock.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <functional>

#include "tests/rooms/room_stage.h"

// Four games in four processes, the hub in a fifth, over the loopback.

using namespace engine::net;

namespace {

using Clock = std::chrono::steady_clock;

// A process of its own that lives its loop in real time and ends with what it heard, one line each.
class Game {
public:
    // The child makes its member after the fork, so the parent's stays null. Its lines wait in the
    // pipe until the parent reads them at the end, so they have to fit in there.
    Game(std::uint16_t port, int player)
    {
        int ends[2];
        if (pipe(ends) != 0) throw std::runtime_error("no pipe");
        _process = fork();
        if (_process == 0) {
            Play(port, player);
            for (const auto& line : _member->heard) {
                dprintf(ends[1], "%s\n", line.c_str());
                if (line == "room host;") break;  // then the others go home, each when it likes
            }
            // Leaves at once; otherwise the child would go on with the test run and flush output
            // buffers copied from the parent.
            _exit(0);
        }
        // Closed before the next fork, or reading would not come to an end: the parent and later
        // children would still hold the end for writing.
        close(ends[1]);
        _output = ends[0];
    }

    // waitpid reports the end of a child once, so the answer is kept for later calls.
    bool HasEnded() { return _hasEnded || (_hasEnded = waitpid(_process, nullptr, WNOHANG) == _process); }

    // Blocks until the child has closed its end, then closes this one, so it works once for each
    // game.
    std::string Heard() const
    {
        std::string text;
        char part[4096];
        for (ssize_t count; (count = read(_output, part, sizeof part)) > 0;) text.append(part, count);
        close(_output);
        return text;
    }

private:
    void Play(std::uint16_t port, int player)
    {
        const auto ticket = "ticket P" + std::to_string(player);
        _member = std::make_unique<BareMember>(
            RoomAccess{[=] { return ConnectTcp("127.0.0.1", port); }, [=] { return ticket; }});
        auto& client = _member->client;
        client.Connect();
        Await([&] { return client.IsReady(); });
        if (player == 0) {
            client.Create({.Name = "TEAM"});
        } else {
            const auto isRefusal = [](const std::string& line) { return line.starts_with("refused"); };
            client.Join("TEAM");
            Await([&] {
                if (std::erase_if(_member->heard, isRefusal)) client.Join("TEAM");  // it may not be there yet
                return client.CurrentRoom() != nullptr;
            });
        }
        Await([&] { return client.CurrentRoom() && client.CurrentRoom()->Players.size() == 4; });

        client.ChangeSelf({{"IsReady", player}});
        for (int i = 0; i < 20; ++i) client.Raise(2, player * 100 + i, Receivers::All);
        // Who came last may speak before another one has noticed that all are there.
        const auto isGathering = [](const std::string& line) {
            return line.ends_with("enters") || line.ends_with("ed") || line.starts_with("refused");
        };
        // 84 are the 4 * 20 events and the 4 writes of IsReady, once the lines about coming
        // together are taken out.
        Await([&] { return std::erase_if(_member->heard, isGathering), _member->heard.size() >= 84; });
        // SIGKILL gives it no chance to say goodbye or to write its lines.
        if (player == 0) kill(getpid(), SIGKILL);
        Await([&] { return client.CurrentRoom()->Players.size() <= 3; });
        client.ChangeRoom({{"host", player}});  // only one of them still may
        Await([&] { return client.CurrentRoom()->Properties.contains("host"); });
    }

    void Await(const std::function<bool()>& isDone)
    {
        const auto start = Clock::now();
        for (auto last = start; !isDone();) {
            // Sooner than the 30 seconds of the parent. A child that gives up here writes nothing,
            // so its text can't match.
            if (Clock::now() - start > std::chrono::seconds(20)) _exit(1);
            usleep(2000);
            const auto now = Clock::now();
            // exchange hands back the former time while it stores the new one, so the client gets
            // the real time that passed.
            _member->client.Tick(std::chrono::duration<double>(now - std::exchange(last, now)).count());
        }
    }

    pid_t _process = 0;
    int _output = -1;
    bool _hasEnded = false;
    std::unique_ptr<BareMember> _member;
};

}

TEST(Processes, MeetHearOneOrderAndGoOnWithoutTheHostThatDied)
{
    service::RoomService service(RoomStage::OwnerOf);
    service.Listen(0);
    std::vector<Game> games;
    for (int player = 0; player < 4; ++player) games.emplace_back(service.Port(), player);

    const auto start = Clock::now();
    const auto isRunning = [](Game& game) { return !game.HasEnded(); };
    while (std::any_of(games.begin(), games.end(), isRunning) && Clock::now() - start < std::chrono::seconds(30)) {
        usleep(1000);
        service.Tick(0.001);
    }

    const auto heard = games[1].Heard();
    // Numbers follow the order of arrival. The maker, player 0, is number 1, and its last event
    // carries 0 * 100 + 19.
    EXPECT_THAT(heard, testing::HasSubstr("event 2 of 1: 19\n"));
    EXPECT_THAT(heard, testing::HasSubstr("1 leaves\n2 is host\nroom host;\n"));
    EXPECT_EQ(heard, games[2].Heard());
    EXPECT_EQ(heard, games[3].Heard());
}
