/*
 * Follows a thing that can be lifted through its life: falling, being held, thrown, caught by a
 * target and running out of time. The fixture starts a run with one Liftable and two bare Lifters,
 * and some tests use those hands directly while others let the running party take it. The course
 * moves beneath the party, so places are mostly compared relative to the stage root. The last test
 * checks the bytes in which a throw is sent.
 */
#include <gtest/gtest.h>

#include "engine/net/wire.h"
#include "engine/physics/physics.h"
#include "engine/render/canvas.h"
#include "engine/render/painter.h"
#include "engine/scenery/scenery.h"
#include "game/combat/state_manager.h"
#include "game/player/liftable.h"
#include "game/player/lifter.h"
#include "game/player/player_skills.h"
#include "game/player/throw_target.h"
#include "game/run/pace_maker.h"
#include "tests/run/run_member.h"
#include "tests/support/game_stage.h"

using namespace Orvane;

namespace {

// A target for throws that refuses everything while isHungry is false, so a test can choose the
// moment at which it accepts.
class Chest : public Component, public IThrowTarget {
public:
    bool isHungry = true;
    bool CanPairing(const Liftable&) const override { return isHungry; }
    Transform& GetJointPoint() const override { return Place(); }
    float GetSpeed() const override { return 0; }
};
FIELDS(Chest)

// A run under way, with a thing that lies on its course and two pairs of hands.
class Lifting : public testing::Test {
protected:
    // The thing and both pairs of hands are members and exist before this body runs, so they are
    // there before the run's member spawns.
    Lifting()
    {
        thing.Self().place.position = Vector3{2.25f, 3, 25};  // out of the party's way
        stage.Pass(0.5s);
        member.Spawn();
        stage.Pass(0.1s);
        member.SetUp();
        stage.Pass(0.2s);
        member.Start();
    }
    template<class T> T& Make(const char* name)
    {
        // The comparison goes through string_view because == on two const char pointers would
        // compare addresses. Only the thing comes from a prefab, the hands are empty entities.
        auto& entity = std::string_view(name) == "Thing" ? Instantiate("Run/Liftable") : stage.World().NewEntity(name);
        const auto view = entity.GetOrAdd<net::NetplayView>();
        // Each object is adopted under its own number, from 1000 up.
        member.Run().Netplay().Adopt(*view, _next++);
        return *entity.GetOrAdd<T>();
    }
    PlayerController& Player() { return *member.Run().MyPlayer(); }
    void LetPartyTakeIt()
    {
        // Puts it 6 ahead of the party, which runs about ten units a second and so reaches it well
        // within the 1.2 seconds.
        stage.Pass(0.1s);
        thing.Self().place.position = Player().Place().WorldPosition() + Vector3{0, 0.5f, 6};
        stage.Pass(1.2s);
        // A failed ASSERT leaves only this helper, and the calling test goes on.
        ASSERT_TRUE(Player().IsLifted());
    }
    // Takes out the movement of the course, so what lies still on the road gives the same value
    // all the time.
    Vector3 OnCourse() { return thing.Place().WorldPosition() - member.Run().StageRoot().place.WorldPosition(); }

    GameStage stage;
    RunMember member{"STG9000002"};

private:
    // Stands before the members below because their initializers call Make, which uses it, as well
    // as stage and member.
    std::int32_t _next = 1000;

protected:
    Liftable& thing = Make<Liftable>("Thing");
    Lifter& first = Make<Lifter>("First");
    Lifter& second = Make<Lifter>("Second");
};

}

TEST_F(Lifting, WhatNobodyHoldsFallsAndStaysWhereItLies)
{
    int touches = 0;
    thing.OnGroundEnterAsObservable().Subscribe([&](const Vector3&) { ++touches; }).AddTo(stage);
    stage.Pass(0.6s);
    const auto place = OnCourse();
    EXPECT_LT(place.y, 2);
    // One touch for one landing: lying there must not be reported again.
    EXPECT_EQ(touches, 1);
    stage.Pass(0.5s);  // while the course has gone on by five
    EXPECT_LT(Distance(OnCourse(), place), 0.02f);
}

TEST_F(Lifting, AThrowLeadsInAnArcToItsTarget)
{
    stage.Pass(0.6s);
    const auto start = OnCourse();
    first.Lift(thing);
    EXPECT_EQ(first.LiftedObject().Value(), Ref<Liftable>(&thing));
    int arrivals = 0;
    thing.OnArrivalAsObservable().Subscribe([&](Unit) { ++arrivals; }).AddTo(stage);
    // A throw by hands that don't hold the thing does nothing, neither to the thing nor to the one
    // who does.
    second.Throw({start, 20, 0, true});
    EXPECT_TRUE(first.IsLifted());  // it isn't in these hands

    const Vector3 target = start + Vector3{1.5f, 1, 8};
    first.Throw({target, 20, 0, true});
    EXPECT_FALSE(first.IsLifted());
    float top = 0, nearest = 100;
    for (int i = 0; i < 30; ++i) {
        stage.Frame();
        top = std::max(top, OnCourse().y - start.y);
        nearest = std::min(nearest, Distance(OnCourse(), target));
    }
    // The target is only 1 above the start, so rising more than 1.5 shows an arc and not a
    // straight line.
    EXPECT_GT(top, 1.5f);
    // The nearest distance is kept over all frames, since the thing may be past the target when
    // the loop ends.
    EXPECT_LT(nearest, 0.5f);
    EXPECT_EQ(arrivals, 1);
}

TEST_F(Lifting, WhoAskedFirstHoldsIt)
{
    thing.CallLift(&first, {1, 500});
    // The lower second number wins: 600 comes too late against 500, but 400 below takes the thing
    // away from the first, who already held it.
    thing.CallLift(&second, {1, 600});
    EXPECT_EQ(thing.Lifter(), Ref<Lifter>(&first));
    thing.CallLift(&second, {1, 400});
    EXPECT_EQ(thing.Lifter(), Ref<Lifter>(&second));
    EXPECT_FALSE(first.IsLifted());
    // Refused although 300 would be the earliest: the first number, 2, doesn't fit these hands.
    EXPECT_THROW(thing.CallLift(&first, {2, 300}), InvalidOperationException);  // with another's hands
    // Destroying the thing has to empty the hands that hold it.
    thing.Self().DestroyNow();
    EXPECT_FALSE(second.IsLifted());
}

TEST_F(Lifting, ItsTimeRunsFromTheFirstLiftOn)
{
    thing.ActiveTime = 0.5f;
    thing.BlinkTime = 1;
    int blinks = 0;
    thing.IsDisplaying().Subscribe([&](bool) { ++blinks; }).AddTo(stage);
    // A second in which nobody lifts it is twice the ActiveTime, and still uses none of it up.
    stage.Pass(1s);
    first.Lift(thing);
    stage.Pass(0.45s);
    // The one call is the current value, given on subscribing. At 0.45 seconds the blinking hasn't
    // begun.
    EXPECT_EQ(blinks, 1);
    stage.Pass(0.9s);
    // 1.35 seconds after the lift it is within the 0.5 + 1 seconds it has, so it blinks but is
    // still held. Another 0.3 go past the end.
    EXPECT_GT(blinks, 5);
    EXPECT_TRUE(first.IsLifted());
    stage.Pass(0.3s);
    EXPECT_FALSE(first.IsLifted());
    EXPECT_FALSE(thing.IsDisplaying().Value());
    // Once its time is over it can't be lifted again until Initialize.
    first.Lift(thing);
    EXPECT_FALSE(first.IsLifted());

    thing.Initialize();
    first.Lift(thing);
    thing.Success();
    // Twice the whole time passes, so it is Success that keeps it from ending.
    stage.Pass(3s);
    EXPECT_TRUE(first.IsLifted() && thing.IsDisplaying().Value());
}

TEST_F(Lifting, ItMayTouchTheGroundOnlySoOften)
{
    thing.ThrowCountMax = 2;
    stage.Pass(0.6s);
    // Falling down at the start is the first touch. Landing after the throw is the second and
    // reaches the limit.
    EXPECT_TRUE(thing.IsDisplaying().Value());
    first.Lift(thing);
    first.Throw({OnCourse() + Vector3{0, 0, 3}, 10});
    stage.Pass(1s);
    EXPECT_FALSE(thing.IsDisplaying().Value());
}

TEST_F(Lifting, ThePartyTakesWhatItRunsIntoAndThrowsItAhead)
{
    LetPartyTakeIt();
    const Vector3 above = thing.Place().WorldPosition() - Player().Place().WorldPosition();
    EXPECT_LT(Distance(above, {0, 2.2f, 0}), 0.1f);
    member.Run().Events.CharaChangeEvent.OnNext(InGameEvents::InputDirection::Right);
    // The change is asked for and must be ignored while the thing is carried.
    EXPECT_EQ(Player().CurrentCharacterIndex().Value(), 0) << "who carries it leads";
    EXPECT_FALSE(Player().Skills().IsCanUseActiveSkill());

    const float from = OnCourse().z;
    member.Run().Events.ActivateThrowEvent.OnNext();
    EXPECT_FALSE(Player().IsLifted());
    stage.Pass(1s);
    // Measured along the course and not from the party, which has run on in the meantime.
    EXPECT_NEAR(OnCourse().z - from, 14.5f, 1);
}

TEST_F(Lifting, APartyWhoseHandsAreTiedRunsPastIt)
{
    stage.Pass(0.1s);
    // The lock lasts 30 seconds and so outlasts the encounter. Otherwise the thing is placed just
    // as in LetPartyTakeIt, so only the lock can make the difference.
    Player().AddState(*Player().CurrentStatus().Value(),
                      {.Time = 30,
                       .StateType = StateType::BadStatus,
                       .ParamType = static_cast<std::int16_t>(BadStatusType::LiftLock)});
    thing.Self().place.position = Player().Place().WorldPosition() + Vector3{0, 0.5f, 6};
    stage.Pass(1.2s);
    EXPECT_FALSE(Player().IsLifted());
}

TEST_F(Lifting, AHitKnocksItOutOfThePartysHands)
{
    LetPartyTakeIt();
    const auto& status = *Player().CurrentStatus().Value();
    Player().AddState(status, {.Time = 0.5f, .StateType = StateType::LiftArmor});
    stage.Frames(2);
    for (const bool isHeld : {true, false}) {  // as long as the armor lasts
        // The first hit falls within the armor's 0.5 seconds. The 0.6 that follow use it up, so
        // the same hit now knocks the thing loose.
        Player().SyncDamage({.Infos = {{.Damage = 1}}});
        EXPECT_EQ(Player().IsLifted(), isHeld);
        stage.Pass(0.6s);
    }
    EXPECT_FALSE(Player().IsLifted()) << "it isn't taken up again at once";
}

// He is drawn once more before what struck him, his mark on the road isn't.
TEST_F(Lifting, WhoIsHitWhileHeAimsIsStillSeen)
{
    LetPartyTakeIt();
    Player().AddState(*Player().CurrentStatus().Value(), {.Time = 5, .StateType = StateType::LiftArmor});
    stage.Frames(2);
    Player().SyncDamage({.Infos = {{.Damage = 1}}});
    stage.Frames(2);
    // Makes sure the mark is there, or the drawing below would pass without having met the case.
    ASSERT_TRUE(Player().Self().Find("ThrowPointMarker")->IsActive());
    const auto canvas = Canvas::InMemory(8, 8);
    Painter painter(*canvas, 1);
    const View view({}, {}, 375);
    const Light light;
    // Only that drawing goes through is checked, not what ends up on the small canvas.
    EXPECT_NO_THROW(Scenery(painter, view, light).DrawAll(-100, 100));
}

TEST_F(Lifting, ThePartyThrowsByItselfAtWhatTakesIt)
{
    LetPartyTakeIt();
    auto& chest = stage.World().NewEntity("Chest");
    // Hangs below the stage root so that it comes towards the party with the course. The world
    // position is set after that, so that it holds under the new parent.
    chest.SetParent(&member.Run().StageRoot());
    chest.tag = "SetLiftable";
    chest.place.SetWorldPosition(Player().Place().WorldPosition() + Vector3{1.5f, 1, 13});
    chest.Add<BoxCollider>()->isTrigger = true;
    const auto mouth = chest.Add<Chest>();
    // While it takes nothing the party must keep the thing, even with a target ahead. Once it is
    // hungry the throw comes without any event from the player.
    mouth->isHungry = false;
    stage.Frames(6);
    EXPECT_TRUE(Player().IsLifted());
    mouth->isHungry = true;
    float nearest = 100;
    for (int i = 0; i < 60; ++i) {
        stage.Frame();
        nearest = std::min(nearest, Distance(thing.Place().WorldPosition(), chest.place.WorldPosition()));
    }
    EXPECT_FALSE(Player().IsLifted());
    EXPECT_LT(nearest, 0.5f);
}

TEST(ThrowInformation, GoesAsTwentyFourBytes)
{
    net::Writer writer;
    Write(writer, ThrowInformation{{1, 2, 3}, 4, 5, true});
    const auto bytes = writer.Written();
    // Five floats take 20 bytes, which leaves four for the flag.
    ASSERT_EQ(bytes.size(), 24u);
    // The three coordinates fill bytes 0 to 11, so the 4 begins at byte 12. As a float it is
    // 0x40800000.
    EXPECT_EQ(bytes[3 * 4], 0x40);  // 4.0, the highest byte first
    // The flag is true and still the last byte is 0, so a reader must not look for it there.
    EXPECT_EQ(bytes[23], 0);
    net::Reader reader(bytes);
    ThrowInformation read;
    Read(reader, read);
    EXPECT_TRUE(read.IsLockOn);
    EXPECT_EQ(read.TargetPoint, Vector3(1, 2, 3));
}
