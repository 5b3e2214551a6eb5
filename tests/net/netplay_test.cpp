/*
 * Runs the members of a room inside a single process, over a simulated network, and checks that
 * their copies of the same objects agree. A test acts on one member's object, lets time pass so
 * that messages travel, then looks at the copies the others hold; whatever it checks before time
 * passes has happened locally. Log lines from all members land in one list of the fixture, so
 * silence and the number of complaints can be checked as well. Storm replays recorded messages in
 * damaged form, while Game gives a member an engine of its own.
 */
#include "engine/net/netplay.h"

#include <gmock/gmock.h>

#include <cmath>
#include <limits>

#include "engine/app/engine.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "tests/support/netplay_stage.h"

using namespace sample;
using testing::ElementsAre;

namespace {

// Keeps what the other members say.
struct Recorder : RoomReports {
    // Registers itself for exactly as long as it lives, so the client has to outlive it.
    explicit Recorder(RoomClient& client) : client(client) { client.Add(*this); }
    ~Recorder() override { client.Remove(*this); }
    void OnShared(std::int32_t, ByteView bytes) override { all.emplace_back(bytes.begin(), bytes.end()); }

    RoomClient& client;
    std::vector<Bytes> all;
};

// The sink writes into `warnings` through `this`, so the destructor puts the former sink back
// before any member goes. `life` is declared after the engine and therefore ends before it, along
// with what the tests add to it.
struct NetplayTest : testing::Test {
    Engine engine{{}};
    Life life;
    std::vector<std::string> warnings;
    // The level is ignored: any line that reaches the sink counts, so a test that expects an empty
    // list expects complete silence.
    LogSink before = SetLogSink([this](LogLevel, std::string_view text) { warnings.emplace_back(text); });
    ~NetplayTest() override { SetLogSink(before); }

    void Storm(int messages);
};

// A few bytes changed, cut off, put together from two, or any.
Bytes Damaged(const std::vector<Bytes>& said, RandomSource& random)
{
    // The size serves as the upper bound, so Range has to exclude it; `said` must not be empty.
    const auto one = [&]() -> const Bytes& { return said[random.Range(0, static_cast<int>(said.size()))]; };
    const auto place = [&](const Bytes& bytes) { return random.Range(0, static_cast<int>(bytes.size())); };
    Bytes bytes = one();
    // Eight equally likely cases: one cuts, one splices, one replaces all bytes, and the remaining
    // five share the default branch.
    switch (random.Range(0, 8)) {
        case 0:
            bytes.resize(place(bytes));
            break;
        case 1: {
            // `other` refers into `said` while `bytes` is a copy, so resizing `bytes` can't
            // disturb it, even if both picks are the same message.
            const auto& other = one();
            bytes.resize(place(bytes));
            bytes.insert(bytes.end(), other.begin() + place(other), other.end());
            break;
        }
        case 2:
            for (auto& byte : bytes) byte = static_cast<std::uint8_t>(random.Next());
            break;
        default:
            // Overwrites zero to three bytes. With zero the message goes out unchanged, so valid
            // messages also come repeated and out of their order.
            for (int left = random.Range(0, 4); left > 0; --left) {
                bytes[place(bytes)] = static_cast<std::uint8_t>(random.Next());
            }
    }
    return bytes;
}

// The third member says what it might say, in any order and damaged.
void NetplayTest::Storm(int messages)
{
    Flyers flyers(3);
    const auto id = flyers[0].netplay->Instantiate("Kite", {}).ID();
    flyers.Pass(0.1);
    std::vector<Bytes> said;
    {
        // Listens at the first member only within this block; otherwise it would go on collecting
        // the storm itself.
        Recorder recorder(flyers[0].member.client);
        const auto own = flyers[2].netplay->Instantiate("Kite", {}, {}, {1, "two", 3.0f}).ID();
        // Made and ended at once, so that the recording holds the end of an object as well as its
        // beginning.
        flyers[2].netplay->Instantiate("Kite", {}).Destroy();
        auto& kite = flyers[2].Kite(own);
        kite.Steer(To::AllInTurn, 1);
        kite.Decorate({{1, "red", Wind::Breeze, {3}}, {}}, {});
        kite.Attack(&flyers[2].Kite(id), 1);
        kite.AskHost(1);
        // Streams go out about ten times a second, so 0.3 seconds leave a few of them in the
        // recording too.
        flyers.Pass(0.3);
        kite.Land();
        flyers.Pass(0.1);
        said = recorder.all;
    }
    // Ends Storm here if too little was recorded, as Damaged needs something to choose from and a
    // few messages would make a poor mixture.
    ASSERT_GT(said.size(), 10u);
    // The third member stays in the room but loses its Netplay; from here on it says only what the
    // loop shares by hand.
    flyers[2].netplay.reset();

    // The fixed seed gives the same choices on each run, so a failure can be repeated.
    RandomSource random(1);
    for (int i = 1; i <= messages; ++i) {
        flyers[2].member.client.Share(Receivers::Others, Damaged(said, random));
        // Lets the messages arrive in batches. With 5000 of them a frame passes 12 times, and the
        // last 200 arrive during the Pass after the loop.
        if (i % 400 == 0) flyers.Pass(RoomStage::frame);
    }
    flyers.Pass(0.1);
    // The list was never cleared, so this also shows that the recording phase logged nothing, and
    // that thousands of bad messages cost each listener a single line.
    EXPECT_THAT(warnings, testing::SizeIs(2)) << "one for each who heard them";

    // An intact or half-intact message may have steered this kite during the storm, so only the
    // increase counts. One call and one streamed value then show that the run still works.
    const auto pulls = flyers[1].Kite(id).pulls.size();
    flyers[0].Kite(id).Steer(To::AllInTurn, 1);
    flyers[0].Kite(id).height = 12;
    flyers.Pass(0.2);
    EXPECT_EQ(flyers[1].Kite(id).pulls.size(), pulls + 1);
    EXPECT_EQ(flyers[1].Kite(id).height, 12);
}

// A game of its own in this process, with a world and a clock of its own.
struct Game {
    Game(RoomStage& rooms, int number) : client(rooms.Access("P" + std::to_string(number))) { client.Connect(); }

    template<class F> auto Do(F action)
    {
        // Makes this game's engine the current one for the length of the action. Whatever relies
        // on World::Current() has to go through Do, or it would meet the world of another game.
        const Engine::Turn turn(engine);
        return action();
    }
    ~Game()
    {
        // Ends the Netplay while this game has its turn; left to the member destructors, it would
        // end without one.
        Do([&] { netplay.reset(); });
    }
    void Frame()
    {
        Do([&] {
            client.Tick(RoomStage::frame);
            // There is no Netplay until all games have joined the room, but the client needs its
            // ticks before that to connect and join.
            if (netplay) netplay->Tick(RoomStage::frame);
        });
        engine.Tick(RoomStage::frame);
    }
    std::vector<float> Heights()
    {
        return Do([] {
            std::vector<float> heights;
            for (const auto& kite : World::Current().FindAll<Fighter>()) heights.push_back(kite->height);
            // The games need not list the objects in the same order, so the heights are sorted
            // before they are compared.
            std::ranges::sort(heights);
            return heights;
        });
    }

    // Declared first and so destroyed last, after the pool, the client and the Netplay that work
    // with it.
    Engine engine{{}};
    KitePool pool;
    RoomClient client;
    std::unique_ptr<Netplay> netplay;
};

}

TEST_F(NetplayTest, EverybodyHasTheSameObjects)
{
    Flyers flyers(3);
    // Made by the second flyer: index 1 is member 2 with the user ID "P2". The NaN is there for
    // the data check below, where it has to come out as an empty optional.
    auto& view = flyers[1].netplay->Instantiate("Kite", {1, 2, 3}, {}, {7, "red", std::nanf("")});
    const auto id = view.ID();
    flyers.Pass(0.1);
    for (const auto& flyer : flyers.all) {
        const auto* own = flyer->netplay->Find(id);
        ASSERT_TRUE(own);
        EXPECT_EQ(own->Owner(), 2);
        EXPECT_EQ(own->IsMine(), flyer == flyers.all[1]);
        EXPECT_EQ(own->OwningPlayer()->UserID, "P2");
        EXPECT_EQ(own->Place().WorldPosition(), Vector3(1, 2, 3));
        const auto data = Take<int, std::string, std::optional<float>>(own->Data());
        // A NaN never equals itself, so it could not be compared directly; the empty optional can.
        EXPECT_TRUE(data == std::tuple(7, std::string("red"), std::optional<float>()));
        EXPECT_THAT(flyer->Kite(id).told, ElementsAre("made", "by 2"));
    }

    const auto other = flyers[2].netplay->Instantiate("Kite", {}).ID();
    const auto third = flyers[2].netplay->Instantiate("Kite", {}).ID();
    flyers.Pass(0.1);
    // The second member neither owns this object nor is the host, so the attempt throws on its own
    // side and the object stays for the next line.
    EXPECT_THROW(flyers[1].netplay->Destroy(*flyers[1].netplay->Find(other)), InvalidOperationException);
    flyers[0].netplay->Find(other)->Destroy();  // the host ends any
    view.Destroy();
    flyers.Pass(0.1);
    for (const auto& flyer : flyers.all) {
        EXPECT_FALSE(flyer->netplay->Find(id));
        EXPECT_FALSE(flyer->netplay->Find(other));
        EXPECT_TRUE(flyer->netplay->Find(third));
    }
    // Leaving takes a member's objects away from those who remain, while the one who left keeps
    // its own.
    flyers[2].member.client.Disconnect();
    flyers.Pass(0.1);
    EXPECT_FALSE(flyers[0].netplay->Find(third));
    EXPECT_TRUE(flyers[2].netplay->Find(third));  // cut off, it waits for its run's end
    EXPECT_FALSE(flyers[2].netplay->IsHost());
    EXPECT_EQ(warnings, std::vector<std::string>());
}

TEST_F(NetplayTest, CallsArriveWithAllThatTheyCarry)
{
    Flyers flyers(2);
    const auto mine = flyers[0].netplay->Instantiate("Kite", {}).ID();
    const auto other = flyers[1].netplay->Instantiate("Kite", {}).ID();
    flyers.Pass(0.1);

    // Covers what is easily lost on the way: a negative number, text outside ASCII, an enum, a
    // nested list, and a second knot with nothing but defaults.
    const std::vector<Knot> knots{{-3, "青", Wind::Storm, {1, 2}}, {}};
    flyers[1].Kite(mine).Decorate(knots, {9, 4});
    flyers[1].Kite(other).Attack(&flyers[1].Kite(mine), 12.5f);
    flyers[1].Kite(other).Attack({}, 1);
    // Set just before the call to the host, with no time in between; the last number in the host's
    // record below matches this y of 5.
    flyers[1].Kite(other).place = {0, 5, 0};
    flyers[1].Kite(other).AskHost(200);
    flyers[0].Kite(other).Whistle("end");
    EXPECT_EQ(flyers[1].Kite(mine).knots, knots);  // at once
    flyers.Pass(0.1);
    EXPECT_EQ(flyers[0].Kite(mine).knots, knots);
    EXPECT_EQ(flyers[0].Kite(mine).tail, (Tail{9, 4}));
    // The 12.5 of the attack appears as 12 in the record. An attack on nobody is recorded with the
    // number 0.
    const auto first = std::to_string(mine) + " hard 12";
    // Each side has its own calls first, since they run there at once: the host begins with its
    // "end", the second member with its attacks. What was asked of the host appears only in the
    // host's list.
    EXPECT_THAT(flyers[0].Kite(other).blows, ElementsAre("end", first, "0 hard 1", "2 asks 200 2 5"));
    EXPECT_THAT(flyers[1].Kite(other).blows, ElementsAre(first, "0 hard 1", "end"));
    EXPECT_EQ(warnings, std::vector<std::string>());
}

TEST_F(NetplayTest, EverybodyHearsTheCallsInTurnInOneOrder)
{
    Flyers flyers(3);
    flyers.service.Network().SetDelay(0.05);
    const auto id = flyers[0].netplay->Instantiate("Kite", {}).ID();
    flyers.Pass(0.3);
    for (int round = 0; round < 3; ++round) {
        // The last member speaks first in each round, so an order that merely followed the member
        // numbers would not match the order of sending. Three rounds of three make the nine pulls
        // below.
        for (int i = 2; i >= 0; --i) flyers[i].Kite(id).Steer(To::AllInTurn, round);
        flyers.Pass(RoomStage::frame);
    }
    // Calls in turn don't run at once even at the host. This holds as long as three frames take
    // less than the way to the hub and back, 0.1 seconds at a delay of 0.05.
    EXPECT_TRUE(flyers[0].Kite(id).pulls.empty());
    flyers.Pass(0.3);
    const auto pulls = flyers[0].Kite(id).pulls;
    EXPECT_EQ(pulls.size(), 9u);
    EXPECT_EQ(flyers[1].Kite(id).pulls, pulls);
    EXPECT_EQ(flyers[2].Kite(id).pulls, pulls);

    // The host's last word also reaches what is being made just then.
    const auto late = flyers[2].netplay->Instantiate("Kite", {}).ID();
    // No time has passed since `late` was made, so the host has not heard of it yet, and still it
    // must go everywhere, its maker included.
    flyers[0].netplay->DestroyAll();
    flyers.Pass(0.3);
    for (const auto& flyer : flyers.all) {
        EXPECT_FALSE(flyer->netplay->Find(id));
        EXPECT_FALSE(flyer->netplay->Find(late));
    }
}

TEST_F(NetplayTest, StreamsTellTenTimesASecondWhereAnObjectIs)
{
    Flyers flyers(3);
    flyers.service.Network().SetDelay(0.1);
    // Made before the kite under test, so that its failing stream would show if it held up those
    // of other objects.
    const auto broken = flyers[0].netplay->Instantiate("Kite", {}).ID();
    const auto id = flyers[0].netplay->Instantiate("Kite", {}).ID();
    flyers.Pass(3);  // the clocks agree by then
    auto& own = flyers[0].Kite(id);
    auto& copy = flyers[1].Kite(id);
    // Counts from zero only after the clocks have settled, so one second should bring about ten
    // updates.
    copy.streamed = 0;
    own.height = 7;
    own.place = {1, 2, 3};
    own.turn = {0, 1, 0, 0};
    // A reference has to arrive as the receiver's own copy of the same object, not as the
    // sender's, which the check of `rival` below tells apart.
    own.rival = &flyers[0].Kite(broken);
    flyers[0].Kite(broken).breaksTheStream = true;
    flyers.Pass(1);
    EXPECT_NEAR(copy.streamed, 10, 1);
    EXPECT_NEAR(copy.lag, 0.2f, 0.04f);  // to the hub and from there
    EXPECT_EQ(copy.height, 7);
    EXPECT_EQ(copy.place, own.place);
    EXPECT_EQ(copy.turn, own.turn);
    EXPECT_EQ(copy.rival.Get(), &flyers[1].Kite(broken));
    EXPECT_EQ(warnings.size(), 2u) << "one for each who heard the broken one";

    // In a tunnel its copies stay; once the hub gives it up, they go.
    flyers.service.Network().Cut(0);
    // Five seconds of silence keep the copies; after fifteen in all the first member is given up,
    // its objects go and the second member becomes host. The one cut off keeps its objects but is
    // host no longer.
    flyers.Pass(5);
    EXPECT_TRUE(flyers[1].netplay->Find(id));
    flyers.Pass(10);
    EXPECT_FALSE(flyers[1].netplay->Find(id));
    EXPECT_TRUE(flyers[1].netplay->IsHost());
    EXPECT_FALSE(flyers[0].netplay->IsHost());
    EXPECT_TRUE(flyers[0].netplay->Find(id));
}

TEST_F(NetplayTest, StreamsReachWhatAnObjectConsistsOfNow)
{
    Flyers flyers(2);
    const auto id = flyers[0].netplay->Instantiate("Kite", {}).ID();
    flyers.Pass(0.3);
    using Change = void (*)(Entity& kite, Ref<Fighter>& part);
    // The rows build on each other: each change works on the part that the row before has left, so
    // they can't be reordered or run singly.
    const std::tuple<const char*, bool, Change> changes[] = {
        {"made", true,
         [](Entity& kite, Ref<Fighter>& part) { part = World::Current().NewEntity("part", &kite).Add<Fighter>(); }},
        {"taken off", false, [](Entity&, Ref<Fighter>& part) { part->Self().SetParent(nullptr); }},
        {"back", true, [](Entity& kite, Ref<Fighter>& part) { part->Self().SetParent(&kite); }},
        {"replaced", true,
         [](Entity& kite, Ref<Fighter>& part) {
             part->Self().DestroyNow();
             part = kite.Add<Fighter>();
         }},
    };
    Ref<Fighter> parts[2];
    float height = 0;
    for (const auto& [how, isHeard, change] : changes) {
        SCOPED_TRACE(how);
        // Both members make the same change themselves; only the heights are left to the stream.
        for (int i : {0, 1}) change(flyers[i].Kite(id).Self(), parts[i]);
        // A new height in each row, 1 to 4, so an old value can't pass for a new one. When the
        // part is taken off, the other side has to stay at 1 while this one has 2.
        parts[0]->height = ++height;
        flyers.Pass(0.3);
        EXPECT_EQ(parts[1]->height == height, isHeard);
    }
}

TEST_F(NetplayTest, WhatOthersMayNotSayIsDroppedAndLoggedOnce)
{
    Flyers flyers(3);
    const auto id = flyers[0].netplay->Instantiate("Kite", {}).ID();
    flyers.Pass(0.1);
    // Recorded at the second member, so the host's messages are in it and can be repeated later by
    // somebody else.
    Recorder said(flyers[1].member.client);
    flyers[0].Kite(id).Land();
    flyers[0].Kite(id).Whistle("host");
    flyers[0].Kite(id).Steer(To::All, 5);
    flyers[0].netplay->Instantiate("Kite", {});
    // Refused on the caller's own side, by an exception instead of a log line.
    EXPECT_THROW(flyers[2].Kite(id).Land(), InvalidOperationException);
    int results = 0;
    const auto handle = [&](const EventRaised& event) { results += std::get<1>(Take<Wind, int>(event.Content)); };
    // Only the host may raise this event. Of the 3 from the host and the 4 from the third member
    // just the 3 is added, and the refusal is logged at the second member.
    flyers[1].netplay->Handle(7, Rights::Host, handle).AddTo(life);
    flyers[0].netplay->Raise(7, List{Wind::Storm, 3}, Receivers::All);
    flyers[2].netplay->Raise(7, List{Wind::Storm, 4}, Receivers::All);
    flyers[0].Kite(id).atLanding = flyers[1].Kite(id).atLanding = flyers[2].Kite(id).atLanding = [] {};
    flyers.Pass(0.05);
    ASSERT_GE(said.all.size(), 4u);
    EXPECT_EQ(results, 3);
    // Drops that refusal, so the list below holds only what the repeated messages cause.
    warnings.clear();

    // The third says what only the first may, and makes objects in its name.
    const auto pulls = flyers[1].Kite(id).pulls;
    // The recorder is still registered and would append to the list being walked, so this relies
    // on messages arriving during Pass and not inside Share.
    for (const auto& bytes : said.all) flyers[2].member.client.Share(Receivers::Others, bytes);
    flyers.Pass(0.1);
    EXPECT_EQ(flyers[1].Kite(id).blows, std::vector<std::string>{"host"});
    EXPECT_EQ(flyers[1].Kite(id).pulls.size(), pulls.size() + 1) << "anybody may pull";
    EXPECT_THAT(warnings, ElementsAre(testing::HasSubstr("member 3")));  // the second has been told before
}

TEST_F(NetplayTest, WhatIsSaidMayEndTheRun)
{
    Flyers flyers(2);
    const auto id = flyers[0].netplay->Instantiate("Kite", {}).ID();
    flyers.Pass(0.1);
    auto& copy = flyers[1].Kite(id);
    // The worst a handler can do: it ends the Netplay that is just calling it and then throws. The
    // caller must get over both without touching what is gone.
    copy.atLanding = [&] {
        flyers[1].netplay.reset();
        throw FormatException("nobody is left to hear it");
    };
    flyers[0].Kite(id).Land();
    flyers.Pass(0.3);
    // The object itself outlives the run, so `copy` stays valid: its view has no Netplay any more,
    // but it still counts as remote.
    EXPECT_FALSE(copy.View().Netplay());
    EXPECT_TRUE(copy.IsRemote());

    // The next run of the same team, whose objects have new numbers.
    flyers[0].netplay.reset();
    for (auto& flyer : flyers.all) flyer->Begin();
    EXPECT_GT(flyers[0].netplay->Instantiate("Kite", {}).ID(), id);
}

TEST(NetplayEngines, FourGamesInOneProcessEachHaveAllObjects)
{
    RoomStage rooms;
    std::vector<std::unique_ptr<Game>> games;
    for (int i = 0; i < 4; ++i) games.push_back(std::make_unique<Game>(rooms, i));
    const auto pass = [&](double seconds) {
        // The rooms move first and the games after them, so in each step a game sees what has just
        // been delivered.
        for (double passed = 0; passed < seconds; passed += RoomStage::frame) {
            rooms.Pass(RoomStage::frame);
            for (const auto& game : games) game->Frame();
        }
    };
    pass(0.2);
    games[0]->client.Create({.Name = "Meadow"});
    for (int i = 1; i < 4; ++i) {
        // Waits before each join, so that the room exists and the members come in one after
        // another.
        pass(0.1);
        games[i]->client.Join("Meadow");
    }
    pass(0.1);
    for (const auto& game : games) {
        // Starts only when all four are in the room, each within the turn of its own engine.
        game->Do([&] { game->netplay = std::make_unique<Netplay>(game->pool, &game->client); });
    }
    for (int i = 0; i < 4; ++i) {
        games[i]->Do([&] { games[i]->netplay->Instantiate("Kite", {}).Get<Fighter>()->height = 1.0f + i; });
    }
    pass(0.3);
    for (const auto& game : games) EXPECT_THAT(game->Heights(), ElementsAre(1, 2, 3, 4));
    // Destroying the first game takes it out of the room; its kite of height 1 must vanish from
    // the others, and theirs must stay.
    games.erase(games.begin());
    pass(0.1);
    for (const auto& game : games) EXPECT_THAT(game->Heights(), ElementsAre(2, 3, 4));
}

// A short storm for each run of the tests; the disabled one below is the same with two hundred
// times as many messages.
TEST_F(NetplayTest, AnyBytesLeaveTheRunAsItIs) { Storm(5'000); }

// For the sanitizers, after changes of what is read: --gtest_also_run_disabled_tests.
TEST_F(NetplayTest, DISABLED_AMillionMessagesLeaveTheRunAsItIs) { Storm(1'000'000); }

TEST_F(NetplayTest, AloneTheSameCodeRunsAtOnce)
{
    KitePool pool;
    // No client means no room: the only member is its own host, and all three ways of calling end
    // in a direct call.
    Netplay alone(pool, nullptr);
    auto& view = alone.Instantiate("Kite", {});
    auto& kite = *view.Get<Fighter>();
    for (const auto to : {To::All, To::AllInTurn, To::Host}) kite.Steer(to, 1);
    EXPECT_THAT(kite.pulls, ElementsAre(101, 101, 101));
    EXPECT_TRUE(alone.IsHost());

    std::vector<int> heard;
    alone.Events().Subscribe([&](const EventRaised& event) { heard.push_back(event.Code); }).AddTo(life);
    alone.Raise(1, 1, Receivers::Others);
    alone.Raise(2, 1, Receivers::All);
    alone.Raise(3, 1, Receivers::Host);
    // With nobody else there, what is raised for the others is heard by no one, so code 1 is
    // missing.
    EXPECT_THAT(heard, ElementsAre(2, 3));

    auto& runner = World::Current().NewEntity("Runner");
    const auto own = runner.Add<NetplayView>();
    // Adopts a view that was not made by Instantiate, under a number given by the caller. The next
    // Instantiate has to pass over that number, hence the + 2.
    alone.Adopt(*own, view.ID() + 1);
    EXPECT_EQ(alone.Find(view.ID() + 1), own.Get());
    EXPECT_EQ(alone.Instantiate("Kite", {}).ID(), view.ID() + 2);
    // Ended through its entity and not through the Netplay, which must forget it all the same.
    runner.DestroyNow();
    EXPECT_FALSE(alone.Find(view.ID() + 1));
}
