/*
 * Puts hazards on a course and checks how they act over time. The fixture lets the course run for
 * 3 seconds, stops the stage and notes the player's lane, so that from then on a hazard and the
 * player meet only as the test arranges it. The tests put a hazard at a distance from the party,
 * let time pass and look at the party's life or at the hazard itself.
 */
#include <gtest/gtest.h>

#include "engine/physics/collider.h"
#include "game/player/player_movement.h"
#include "game/sound/sound_player.h"
#include "tests/enemies/course.h"

using namespace Orvane;

namespace {

struct Hazards : testing::Test {
    Hazards()
    {
        course.Begin();
        course.Pass(3s);
        course.Run().StopStage();
        lane = course.Run().MyPlayer()->LaneMovement().LaneIndex();
    }
    int Life() const { return course.Run().Hp.Value(); }

    EnemyCourse course;
    int lane = 0;
};

struct LowHazards : Hazards, testing::WithParamInterface<const char*> {};

}

TEST_F(Hazards, ABallRollsFasterAndFasterAndHurts)
{
    const auto ball = course.Put("EMY6002001", 12, lane);
    const float start = ball->LaneMovement()->Position();
    // A steady 1.75 a second would cover less than 8 of the 12 in the 4.5 seconds of this test, so
    // the hit below rests on the ball speeding up.
    course.Pass(1s);
    EXPECT_NEAR(ball->LaneMovement()->Position(), start - 1.75f, 0.1f);
    EXPECT_NEAR(ball->Place().WorldPosition().y, 0.01f, 0.01f);
    const int life = Life();
    course.Pass(3.5s);
    EXPECT_LT(Life(), life);
}

TEST_F(Hazards, AnOvenStaysOnTheCourseAndBurns)
{
    const auto oven = course.Put("EMY6003001", 6, lane);
    const int life = Life();
    course.Run().RunStage();
    course.Pass(0.3s);
    EXPECT_NEAR(oven->Place().WorldPosition().z, 3, 0.3f);
    EXPECT_EQ(Life(), life);
    course.Pass(0.5s);
    EXPECT_LT(Life(), life);
    course.Run().StopStage();
    // The stage stands still again, so the party cannot run out of the fire, and the loss after
    // burnt was read has to come from a further burn.
    oven->Place().SetWorldPosition(course.Run().MyPlayer()->Place().WorldPosition());
    course.Pass(0.5s);
    const int burnt = Life();
    course.Pass(6s);
    EXPECT_LT(Life(), burnt) << "who stays is burnt again";

    EXPECT_TRUE(SoundPlayer::Instance().IsPlayingSFX("se_stage_gimic_blue_fire_loop"));
    oven->Self().Destroy();
    course.Pass(0.1s);
    EXPECT_FALSE(SoundPlayer::Instance().IsPlayingSFX("se_stage_gimic_blue_fire_loop"));
}

TEST_F(Hazards, AFloorGivesWayUnderWhoeverStandsOnIt)
{
    // This floor lies in a lane the player is not in, 3 if he is in lane 0 and otherwise 0, and
    // has to keep its collider.
    const auto beside = course.Put("EMY6001001", -2, lane == 0 ? 3 : 0);
    const auto floor = course.Put("EMY6001001", -2, lane);
    course.Pass(0.9s);
    EXPECT_TRUE(floor->Get<engine::BoxCollider>()->IsEnabled());
    course.Pass(0.2s);
    EXPECT_FALSE(floor->Get<engine::BoxCollider>()->IsEnabled());
    course.Pass(2s);
    // The Ref turns false once the enemy is gone. The collider goes first, between 0.9 and 1.1
    // seconds, and the enemy itself within 3.1.
    EXPECT_FALSE(floor);
    EXPECT_TRUE(beside->Get<engine::BoxCollider>()->IsEnabled());
}

TEST_P(LowHazards, HurtWhoStepsIntoThem)
{
    const int life = Life();
    EXPECT_TRUE(course.Put(GetParam(), 0, lane)->IsHarmfulGimmick());
    course.Pass(0.5s);
    EXPECT_LT(Life(), life);
}
INSTANTIATE_TEST_SUITE_P(ACushionAndALeaf, LowHazards, testing::Values("EMY6004001", "EMY6005001"));
