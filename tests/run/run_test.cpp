/*
 * Plays a whole course with one member and no touches, and looks at it twice: after five seconds,
 * for position, enemies and time left, and after the end, for the figures in Complete.
 */
#include <gtest/gtest.h>

#include "game/enemies/enemy_manager.h"
#include "game/run/stage_timer.h"
#include "tests/run/run_member.h"
#include "tests/support/game_stage.h"

using namespace Orvane;

TEST(Run, LeadsFromTheFirstBlockToItsEnd)
{
    GameStage stage;
    RunMember member("STG9000002");
    stage.Pass(1s);
    ASSERT_TRUE(member.IsLoaded());
    member.Spawn();
    stage.Pass(0.5s);
    member.SetUp();
    stage.Pass(0.5s);
    auto& run = member.Run();
    EXPECT_GE(run.Stage().ConnectedBlockTotalDistance(), 150);
    member.Start();

    stage.Pass(5s);
    EXPECT_NEAR(run.BasePosition(), 20 + 50, 1);  // outside the quest scene it begins 20 ahead
    EXPECT_FALSE(EnemyManager::Instance().EnemyList().empty());
    // The world has moved so that the party is still where it was.
    EXPECT_NEAR(run.MyPlayer()->Place().WorldPosition().z, 0, 0.5);

    EXPECT_NEAR(run.StageTimer().RemainedTime().Value(), 300 - 5, 0.1);  // as the services reckon, too

    for (int i = 0; i < 2; ++i) run.Tallies.AddRushDamage(5);
    // Life goes back to half after each damage, so that the party survives without any touches.
    // Half also keeps ClearHP apart from ClearMaxHP, so a mix-up of the two would show.
    const auto halve = [&] { run.Hp.Set(run.MaxHp.Value() / 2); };
    run.Events.DamageEvent.Subscribe([&](const auto&) { halve(); }).AddTo(stage);
    halve();
    stage.Pass(150s);
    EXPECT_TRUE(run.IsAllCompleted.Value());
    EXPECT_FALSE(run.WasRunning.Value());
    EXPECT_NEAR(run.Complete.ClearTime, 130, 20);
    EXPECT_EQ(run.Complete.ClearMemberCount, 1);
    // One for each AddRushDamage above.
    EXPECT_EQ(run.Complete.ClearRushCount, 2);
    EXPECT_EQ(run.Complete.ClearHP, run.Hp.Value());
    EXPECT_EQ(run.Complete.ClearMaxHP, run.MaxHp.Value());
}
