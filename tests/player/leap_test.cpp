/*
 * Checks the moments FindLeap gives for a jump by jumping at them, or a little beside them, and
 * counting the hits taken. Three functions build the obstacles: thorns, a ditch and a ledge, each
 * beginning 25 units ahead of the party. Clears runs a fresh course, waits for the chosen moment,
 * jumps and watches for two seconds. A last test asks the same of a swipe up, which is a jump only
 * when a leap is due.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "game/player/dash_and_brake.h"
#include "game/player/leap_ahead.h"
#include "game/player/player_controller.h"
#include "game/run/layer.h"
#include "tests/enemies/course.h"

using namespace Orvane;

namespace {

constexpr float Away = 25;

void LayThorns(EnemyCourse& course)
{
    const Vector3 at = course.Run().MyPlayer()->Place().WorldPosition();
    engine::Instantiate("Run/Thorns", &course.Run().StageRoot()).place.SetWorldPosition(at + Vector3::Forward * Away);
}

// Three wide; all other ground goes.
void DigDitch(EnemyCourse& course)
{
    // The old ground goes before the new is laid, or the new slabs would be switched off as well.
    for (const auto& one : course.World().FindAll<BoxCollider>()) {
        if (one->Self().layer == Orvane::Layer::Ground) one->SetEnabled(false);
    }
    const Vector3 at = course.Run().MyPlayer()->Place().WorldPosition();
    // One slab reaches from 10 behind the party to 25 ahead, the other begins at 28. The slabs are
    // 2 thick with their centres 1 below the party, so their tops are level with it.
    for (const auto& [from, to] : {std::pair(-10.0f, Away), std::pair(Away + 3, 100.0f)}) {
        auto& land = course.World().NewEntity("Land", &course.Run().StageRoot());
        land.layer = Orvane::Layer::Ground;
        land.place.SetWorldPosition(at + Vector3{0, -1, (from + to) / 2});
        land.Add<BoxCollider>()->size = {9, 2, to - from};
    }
}

void RaiseLedge(EnemyCourse& course)
{
    constexpr float high = 0.9f, length = 60;
    const Vector3 at = course.Run().MyPlayer()->Place().WorldPosition();
    auto& land = course.World().NewEntity("Land", &course.Run().StageRoot());
    land.layer = Orvane::Layer::Ground;
    // The slab is 2 thick and its centre lies at 0.9 - 1 = -0.1, so its top is 0.9 above the
    // party. It begins at 25 and is laid over the ground that is there.
    land.place.SetWorldPosition(at + Vector3{0, high - 1, Away + length / 2});
    land.Add<BoxCollider>()->size = {9, 2, length};
}

// Whether somebody gets over it who jumps so many seconds after the first moment, or the last.
bool Clears(void (*lay)(EnemyCourse&), float LeapAhead::* moment, float after)
{
    EnemyCourse course;
    course.Begin();
    course.Pass(1s);
    lay(course);
    int hits = 0;
    course.Run().Events.DamageEvent.Subscribe([&](const auto&) { ++hits; }).AddTo(course.Run());
    const auto party = course.Run().MyPlayer();
    constexpr float step = 1 / 60.0f;
    for (int i = 0; i < 240; ++i) {
        const auto leap = FindLeap(*party);
        // A negative after ends the wait early: with -0.15 it stops once the moment is less than
        // about 0.167 seconds off. With 0 it stops in the last frame before the moment.
        if (leap && (*leap).*moment + std::min(after, 0.0f) < step) break;
        course.Frame();
    }
    // A positive after is waited out once the moment is there, about nine frames for 0.15.
    for (float late = 0; late < after; late += step) course.Frame();
    course.Run().Events.JumpEvent.OnNext();
    course.Pass(2s);
    return hits == 0;
}

}

TEST(Leap, ClearsWhatLiesAheadBetweenTheFirstMomentAndTheLast)
{
    for (const auto& [name, lay] :
         {std::pair("thorns", &LayThorns), std::pair("ditch", &DigDitch), std::pair("ledge", &RaiseLedge)}) {
        SCOPED_TRACE(name);
        constexpr float wrong = 0.15f;
        EXPECT_FALSE(Clears(lay, &LeapAhead::From, -wrong));
        EXPECT_TRUE(Clears(lay, &LeapAhead::From, 0));
        EXPECT_TRUE(Clears(lay, &LeapAhead::Until, 0));
        // Only the ditch forgives being late, so the expected result depends on the obstacle.
        EXPECT_EQ(Clears(lay, &LeapAhead::Until, wrong), lay == &DigDitch) << "one may still jump when one falls";
    }
}

TEST(Leap, BeginsWithASwipeUpAsWellWhichElseDashes)
{
    for (const bool isInTime : {false, true}) {
        EnemyCourse course;
        course.Begin();
        course.Pass(1s);
        LayThorns(course);
        const auto party = course.Run().MyPlayer();
        // When not in time no frame passes and the thorns are still 25 away. Otherwise it runs
        // until From has come down to 0.
        for (int i = 0; isInTime && i < 240; ++i, course.Frame()) {
            if (const auto leap = FindLeap(*party); leap && leap->From <= 0) break;
        }
        course.Run().Events.SwipeEvent.OnNext(InGameEvents::InputDirection::Up);
        // The same swipe must do exactly one of the two: dash on the ground or leave it.
        EXPECT_EQ(party->Pace().IsDashed(), !isInTime);
        course.Pass(0.1s);
        EXPECT_EQ(party->IsGrounded(), !isInTime);
    }
}
