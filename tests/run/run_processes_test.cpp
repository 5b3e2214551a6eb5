/*
 * The test's own process keeps the room service ticking while each game enters the room, runs and
 * returns what it saw as text. The games keep in step through properties that each sets on itself
 * and awaits on the others: loaded, then ready, then seen. The text is read back and must show
 * four parties well on their way.
 */
#include <gtest/gtest.h>

#include <map>
#include <sstream>

#include "tests/rooms/room_stage.h"
#include "tests/run/run_member.h"
#include "tests/support/game_stage.h"
#include "tests/support/process.h"

using namespace Orvane;

// Four games in four processes run together, over the loopback. Time passes six times as fast as it should.

namespace {

class Runner {
public:
    Runner(std::uint16_t port, int number)
        : _number(number),
          _client({[=] { return engine::net::ConnectTcp("127.0.0.1", port); },
                   [=] { return "ticket P" + std::to_string(number); }})
    {
    }

    // Where it sees each party after some seconds of the run.
    std::string Play()
    {
        Enter();
        RunMember member("STG9000002", &_client);
        Await([&] { return member.IsLoaded(); });
        TellAndAwait("loaded");
        RunMember::Spawn();
        Await([&] { return RunMember::Run().Players().size() == 4; });
        member.SetUp();
        Await([&] {
            return std::ranges::all_of(RunMember::Run().Players(), [](const auto& one) { return one->IsReady(); });
        });
        TellAndAwait("ready");
        RunMember::Start();
        Await([&] { return RunMember::Run().BasePosition() > 80; });
        std::ostringstream seen;
        for (const auto& player : RunMember::Run().Players()) {
            // Pairs of number and position, parted by spaces, which the test reads back in the
            // same order.
            seen << player->PlayerNum() << " " << player->LaneMovement().Position() << " ";
        }
        TellAndAwait("seen", 1);  // those who are done may have gone
        return seen.str();
    }

private:
    void Enter()
    {
        _client.Connect();
        Await([&] { return _client.IsReady(); });
        // Only the first game makes the room. The others may be earlier than it, so they try to
        // join again in later frames until they are in.
        if (_number == 0) _client.Create({.Name = "Run", .MostMembers = 4});
        Await([&] {
            if (_client.IsReady() && !_client.CurrentRoom()) _client.Join("Run");
            return _client.CurrentRoom() != nullptr;
        });
    }
    void TellAndAwait(const std::string& key, std::size_t members = 4)
    {
        _client.ChangeSelf({{key, true}});
        Await([&] {
            const auto& players = _client.CurrentRoom()->Players;
            // The count matters as much as the properties: a room that isn't full yet could
            // otherwise pass with the few who are there.
            return players.size() >= members &&
                   std::ranges::all_of(players, [&](const auto& player) { return player->Properties.contains(key); });
        });
    }
    void Await(const std::function<bool()>& isDone)
    {
        for (int frames = 0; !isDone(); ++frames) {
            // 6000 frames are 100 seconds of the game. A game that waits longer ends its process
            // with a failure instead of hanging.
            if (frames > 6000) _exit(1);
            // A frame counts as 1/60 s, about 16.7 ms, but is followed by the next after some 2.8
            // ms.
            usleep(2800);
            _client.Tick(1.0 / 60);
            _stage.Frame();
        }
    }

    int _number;
    GameStage _stage;
    engine::net::RoomClient _client;
};

}

TEST(RunProcesses, FourGamesSeeEachOtherRun)
{
    service::RoomService service(RoomStage::OwnerOf);
    // Port 0 lets the system choose a free one, which the games then learn from Port().
    service.Listen(0);
    const auto seen = RunProcesses(
        4, [&](int number) { return Runner(service.Port(), number).Play(); },
        [&](double seconds) { service.Tick(seconds); });
    ASSERT_EQ(seen.size(), 4u);
    for (const auto& one : seen) {
        std::istringstream text(one);
        std::map<int, float> places;
        for (int number; text >> number;) text >> places[number];
        ASSERT_EQ(places.size(), 4u) << one;
        // Each process has a pace of its own; what counts is that everybody is seen to run.
        for (const auto& [number, place] : places) EXPECT_GT(place, 30) << one;
    }
}
