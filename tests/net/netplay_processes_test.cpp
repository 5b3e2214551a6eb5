/*
 * Runs four players in separate processes against one room service, which the parent ticks
 * meanwhile. Each enters the room, makes a kite, steers the first one and returns as text what it
 * saw. Room member 1 then kills its own process, and the other three must notice and still agree
 * on everything before that. The stages are kept in step by properties the players set on
 * themselves.
 */
#include <gmock/gmock.h>
#include <signal.h>

#include <numeric>

#include "engine/app/engine.h"
#include "tests/support/netplay_stage.h"
#include "tests/support/process.h"

// Four runs in four processes, over the loopback.

using namespace sample;

namespace {

class Game {
public:
    Game(std::uint16_t port, int number)
        : _number(number),
          _client({[=] { return ConnectTcp("127.0.0.1", port); }, [=] { return "ticket P" + std::to_string(number); }})
    {
    }

    std::string Play()
    {
        Enter();
        _netplay->Instantiate("Kite", {}).Get<Fighter>()->height = 10.0f + _number;
        Await([&] { return Kites().size() == 4; });
        // The kite with the lowest view ID, so all four processes steer the same one.
        Fighter& first = *Kites().front();
        for (int i = 0; i < 10; ++i) {
            first.Steer(To::AllInTurn, i);
            Frame();
        }
        Await([&] {
            const auto kites = Kites();
            // Ten pulls from each of four players make 40. Owners set heights from 10 to 13, so a
            // height above 0 on each kite shows that its state has arrived.
            return first.pulls.size() == 40 && std::ranges::all_of(kites, [](auto& kite) { return kite->height > 0; });
        });
        std::string seen;
        for (const auto pull : first.pulls) seen += std::to_string(pull) + " ";
        for (const auto& kite : Kites()) seen += std::to_string(kite->View().Owner()) + " ";
        _client.ChangeSelf({{"seen", true}});
        if (_netplay->Self() == 1) {
            // Waits until all have written down what they saw; dying earlier could take a kite
            // away while another still needs four.
            Await([&] { return HaveAll("seen"); });
            // SIGKILL lets no destructor run and no goodbye be sent, and no text is returned,
            // which is why the parent gets three results.
            kill(getpid(), SIGKILL);
        }
        Await([&] { return Kites().size() < 4; });
        return seen;
    }

private:
    void Enter()
    {
        _client.Connect();
        Await([&] { return _client.IsReady(); });
        if (_number == 0) _client.Create({.Name = "Meadow"});
        Await([&] {
            // Asked again whenever the client is ready but in no room, because a Join may come
            // before the first process has created it.
            if (_client.IsReady() && !_client.CurrentRoom()) _client.Join("Meadow");
            return _client.CurrentRoom() != nullptr;
        });
        _netplay = std::make_unique<Netplay>(_pool, &_client);
        // Told only once Netplay exists, so nobody makes a kite before all four can take part.
        _client.ChangeSelf({{"ready", true}});
        Await([&] { return HaveAll("ready"); });
    }

    // Must be called inside a room. The count matters: with fewer players present, all of them
    // could have the key too early.
    bool HaveAll(const std::string& key) const
    {
        const auto& players = _client.CurrentRoom()->Players;
        return players.size() == 4 &&
               std::ranges::all_of(players, [&](auto& player) { return player->Properties.contains(key); });
    }

    std::vector<Ref<Fighter>> Kites() const  // by their owners
    {
        auto all = World::Current().FindAll<Fighter>();
        std::ranges::sort(all, {}, [](const auto& kite) { return kite->View().ID(); });
        return all;
    }

    void Frame()
    {
        // Sleeps 5, 9, 13 or 17 milliseconds, so the processes drift apart and the order of the
        // pulls can't agree merely by equal timing.
        usleep(1000 * (5 + 4 * _number));  // each at its own pace
        const auto now = std::chrono::steady_clock::now();
        const double seconds = std::chrono::duration<double>(now - std::exchange(_last, now)).count();
        _client.Tick(seconds);
        _engine.Tick(seconds);
        if (_netplay) _netplay->Tick(seconds);
    }
    void Await(const std::function<bool()>& isDone)
    {
        for (const auto start = std::chrono::steady_clock::now(); !isDone(); Frame()) {
            // Ends a stuck process at once, without unwinding into the test code it shares with
            // the parent.
            if (std::chrono::steady_clock::now() - start > std::chrono::seconds(60)) _exit(1);
        }
    }

    int _number;
    Engine _engine{{}};
    KitePool _pool;
    RoomClient _client;
    // Uses the pool and the client, so it stands after them and is destroyed before them. It is
    // null until the room is entered, which Frame has to allow for.
    std::unique_ptr<Netplay> _netplay;
    std::chrono::steady_clock::time_point _last = std::chrono::steady_clock::now();
};

}

TEST(NetplayProcesses, SeeTheSameObjectsAndGoOnWithoutTheHostThatDied)
{
    service::RoomService service(RoomStage::OwnerOf);
    // Port 0 lets the system choose a free one, which Port then tells the players.
    service.Listen(0);
    const auto seen = RunProcesses(
        4, [&](int number) { return Game(service.Port(), number).Play(); },
        [&](double seconds) { service.Tick(seconds); });
    ASSERT_EQ(seen.size(), 3u) << "the host died";
    EXPECT_THAT(seen[0], testing::EndsWith(" 1 2 3 4 "));
    EXPECT_EQ(seen[0], seen[1]);
    EXPECT_EQ(seen[0], seen[2]);
}
