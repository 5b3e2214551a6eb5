#include "engine/net/netplay.h"

#include <gmock/gmock.h>

#include <cmath>
#include <limits>

#include "engine/app/engine.h"
#include "engine/core/log.h"
#include "tests/net/netplay_stage.h"

using namespace sample;
using testing::ElementsAre;

namespace {

struct NetplayTest : testing::Test {
    Engine engine{{}};
    Life life;
    std::vector<std::string> warnings;
    LogSink before = SetLogSink([this](LogLevel, std::string_view text) { warnings.emplace_back(text); });
    ~NetplayTest() override { SetLogSink(before); }
};

}

TEST_F(NetplayTest, EverybodyHasTheSameObjects)
{
    Flyers flyers(3);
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
        EXPECT_EQ(*own->Data()[1].As<std::string>(), "red");
        EXPECT_TRUE(std::isnan(*own->Data()[2].As<float>()));
        EXPECT_THAT(flyer->Kite(id).told, ElementsAre("made", "by 2"));
    }

    const auto other = flyers[2].netplay->Instantiate("Kite", {}).ID();
    const auto third = flyers[2].netplay->Instantiate("Kite", {}).ID();
    flyers.Pass(0.1);
    EXPECT_THROW(flyers[1].netplay->Destroy(*flyers[1].netplay->Find(other)), InvalidOperationException);
    flyers[0].netplay->Find(other)->Destroy();  // the host ends any
    view.Destroy();
    flyers.Pass(0.1);
    for (const auto& flyer : flyers.all) {
        EXPECT_FALSE(flyer->netplay->Find(id));
        EXPECT_FALSE(flyer->netplay->Find(other));
        EXPECT_TRUE(flyer->netplay->Find(third));
    }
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

    const std::vector<Knot> knots{{-3, "青", Wind::Storm, {1, 2}}, {}};
    flyers[1].Kite(mine).Decorate(knots, {9, 4});
    flyers[1].Kite(other).Attack(&flyers[1].Kite(mine), 12.5f);
    flyers[1].Kite(other).Attack({}, 1);
    flyers[1].Kite(other).place = {0, 5, 0};
    flyers[1].Kite(other).AskHost(200);
    flyers[0].Kite(other).Whistle("end");
    EXPECT_EQ(flyers[1].Kite(mine).knots, knots);  // at once
    flyers.Pass(0.1);
    EXPECT_EQ(flyers[0].Kite(mine).knots, knots);
    EXPECT_EQ(flyers[0].Kite(mine).tail, (Tail{9, 4}));
    const auto first = std::to_string(mine) + " hard 12";
    EXPECT_THAT(flyers[0].Kite(other).blows, ElementsAre("end", first, "0 hard 1", "2 asks 200 2 5"));
    EXPECT_THAT(flyers[1].Kite(other).blows, ElementsAre(first, "0 hard 1", "end"));
    EXPECT_EQ(warnings, std::vector<std::string>());
}

TEST_F(NetplayTest, AloneTheSameCodeRunsAtOnce)
{
    KitePool pool;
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
    EXPECT_THAT(heard, ElementsAre(2, 3));

    auto& runner = World::Current().NewEntity("Runner");
    const auto own = runner.Add<NetplayView>();
    alone.Adopt(*own, view.ID() + 1);
    EXPECT_EQ(alone.Find(view.ID() + 1), own.Get());
    EXPECT_EQ(alone.Instantiate("Kite", {}).ID(), view.ID() + 2);
    runner.DestroyNow();
    EXPECT_FALSE(alone.Find(view.ID() + 1));
}
