/*
 * Runs four real games as separate processes against one room service and compares what they
 * heard. Each connects, meets the others in one room and sends numbered events to all. The first
 * host then kills itself, and the rest must get a new host and end the room. Each survivor returns
 * its part of the diary, and the parent demands that these are identical.
 */
#include <gmock/gmock.h>
#include <signal.h>

#include <algorithm>
#include <chrono>
#include <functional>

#include "engine/app/engine.h"
#include "game/session/session_manager.h"
#include "tests/rooms/room_stage.h"
#include "tests/support/process.h"

// Four games in four processes, the hub in a fifth, over the loopback.

using namespace Orvane;
using engine::net::Receivers;

namespace {

using RealTime = std::chrono::steady_clock;

// What one of them does. Each has its own pace.
class Game {
public:
    Game(std::uint16_t port, int player) : _player(player)
    {
        // The access must be set before the client is first used. The manager is one per process,
        // which is why each player needs a process of his own.
        SessionManager::SetAccess({[=] { return engine::net::ConnectTcp("127.0.0.1", port); },
                                   [=] { return "ticket P" + std::to_string(player); }});
        Client().Add(_diary);
    }

    void Play()
    {
        // Two who find nobody at the same moment would open a room each.
        Await([&] {
            Client().ListRooms("", "C0 = '1.0.0'");
            // Player 0 may go on as soon as he is connected; the others wait until his room is
            // listed.
            return Client().IsReady() && (_player == 0 || !_diary.rooms.empty());
        });
        SessionManager::Instance()
            .MatchmakeSession({"QST1"}, MatchmakeSettings::CreateRandomMatchmake())
            .Subscribe()
            .Detach();
        Await([&] { return Client().CurrentRoom() && Client().CurrentRoom()->Players.size() == 4; });
        for (int i = 0; i < 20; ++i) Client().Raise(2, i, Receivers::All);
        Await([&] {
            // Four players send 20 events each, and everybody hears his own as well: 4 * 20 = 80.
            return std::ranges::count_if(_diary.heard, [](auto& line) { return line.starts_with("event 2"); }) == 80;
        });
        // SIGKILL leaves no time for a farewell, so the others learn of it only through the
        // service.
        if (Client().LocalPlayer()->Number == 1) kill(getpid(), SIGKILL);
        Await([&] { return _diary.Heard("1 leaves"); });
        SessionManager::Instance().CurrentSession().Value()->SetSessionProperty({{"end", 1}});  // the new host may
        Await([&] { return _diary.Heard("room end;"); });
    }

    // From the moment when all were there to the very end: what everybody must have heard alike.
    std::string Shared() const
    {
        const auto& heard = _diary.heard;
        const auto isStart = [](const std::string& line) { return line == "4 enters" || line == "joined"; };
        std::string text;
        // Searches from the end; base() then points just behind the line found. The last to come
        // hears "joined" instead of "4 enters".
        for (auto line = std::find_if(heard.rbegin(), heard.rend(), isStart).base(); line != heard.end(); ++line) {
            text += *line + "\n";
            if (*line == "room end;") break;
        }
        return text;
    }

private:
    engine::net::RoomClient& Client() { return SessionManager::Instance().Client(); }

    void Await(const std::function<bool()>& isDone)
    {
        const auto start = RealTime::now();
        for (auto last = start; !isDone();) {
            if (RealTime::now() - start > std::chrono::seconds(60)) _exit(1);
            // The pauses grow from 1 to 10 milliseconds with the player's number.
            usleep(1000 * (1 + 3 * _player));
            const auto now = RealTime::now();
            _engine.Tick(std::chrono::duration<double>(now - std::exchange(last, now)).count());
        }
    }

    engine::Engine _engine;
    int _player;
    Diary _diary;
};

}

TEST(Processes, MeetHearOneOrderAndGoOnWithoutTheHostThatDied)
{
    service::RoomService service(RoomStage::OwnerOf);
    // Port 0 lets the system pick a free one, which the games then get from Port().
    service.Listen(0);
    const auto heard = RunProcesses(
        4,
        [&](int player) {
            Game game(service.Port(), player);
            game.Play();
            return game.Shared();
        },
        [&](double seconds) { service.Tick(seconds); });
    ASSERT_EQ(heard.size(), 3u) << "only the first host died";
    EXPECT_THAT(heard[0], testing::HasSubstr("1 leaves\n2 is host\n"));
    EXPECT_EQ(heard[0], heard[1]);
    EXPECT_EQ(heard[0], heard[2]);
}
