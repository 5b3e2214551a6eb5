/*
 * Tries the debug menu against a real run and against raw touches. The first test starts a run
 * from the course editor, sets the switches and looks at the run's clock, the player and the
 * enemies, and then starts a second run to see that the switches still hold. The other two feed
 * fingers into the input directly and ask whether the menu is open, as the gesture for it must not
 * be mistaken for quick play. Time passes just when the stage is told to go on by frames or
 * seconds.
 */
#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "engine/ui/button.h"
#include "engine/ui/toggle.h"
#include "game/enemies/ai/common_behaviour.h"
#include "game/enemies/enemy_manager.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"
#include "game/run/run_coordinator.h"
#include "game/run/stage_timer.h"
#include "tests/support/test_stage.h"
#include "tools/debugger/debugger_manager.h"

using namespace Orvane;

// What the debug menu says happens in the run of the course editor.
TEST(DebugMenuInARun, HoldsTheClockSparesThePartyAndEndsEnemies)
{
    TestStage stage;
    engine::LoadSceneFile("CourseEditor");
    auto& menu = DebuggerManager::Instance();
    // Comes before the second load of the scene further down, where the same menu with its
    // switches is still needed.
    menu.Self().KeepOverScenes();
    stage.hand.Tap("StartRun", 20);
    // TryInstance is asked first, as there is no coordinator until the run's scene stands. The
    // count ends the wait after 1200 frames if the run doesn't begin.
    for (int i = 0; i < 1200 && !(RunCoordinator::TryInstance() && RunCoordinator::Instance().WasRunning.Value());
         ++i) {
        stage.Frame();
    }
    auto& run = RunCoordinator::Instance();
    ASSERT_TRUE(run.WasRunning.Value());
    const auto click = [&](const char* name) { menu.Self().Find(name)->Get<engine::Button>()->Click(); };
    // Sets the toggle to ON and doesn't flip it, so a second call for the same switch leaves it
    // ON.
    const auto turn = [&](const char* name) { menu.Self().Find(name)->GetInChildren<engine::Toggle>()->SetIsOn(true); };
    menu.OpenDebugger();
    // Each tab is opened before its switches are used, and two frames let its panel appear.
    for (const char* tab : {"Tab2", "Tab3", "Tab4"}) {
        click(tab);
        stage.Frames(2);
        if (tab == std::string("Tab2")) turn("InvalidDamageButton");
        if (tab == std::string("Tab3")) {
            // The button adds 30 seconds. This is measured before the clock is stopped, and a
            // tenth of a second is allowed for.
            const float left = run.StageTimer().RemainedTime().Value();
            click("CountButton");
            EXPECT_NEAR(run.StageTimer().RemainedTime().Value(), left + 30, 0.1f);
            turn("TimeCountStopButton");
        }
        if (tab == std::string("Tab4")) turn("EnemyStopButton");
    }
    // Taken after the stop; from here on the clock must not move at all, hence the exact
    // comparison.
    const float held = run.StageTimer().ElapsedTime();
    stage.Pass(1s);
    EXPECT_EQ(run.StageTimer().ElapsedTime(), held);
    EXPECT_TRUE(run.MyPlayer()->Hits().IsInvincible());
    // The enemies were stopped before this wait, so the one found may have come after the switch
    // was set.
    for (int i = 0; i < 1200 && EnemyManager::Instance().EnemyList().empty(); ++i) stage.Frame();
    ASSERT_FALSE(EnemyManager::Instance().EnemyList().empty());
    const auto enemy = EnemyManager::Instance().EnemyList().front();
    const float at = enemy->LaneMovement()->Position();
    stage.Pass(0.5s);
    EXPECT_EQ(enemy->LaneMovement()->Position(), at);  // also one who came later
    click("AllEnemyDeathButton");
    stage.Frames(5);
    // The enemy may already have been removed within the five frames; an empty reference counts as
    // dead, and asking it would fail.
    EXPECT_TRUE(!enemy || enemy->IsDead());

    turn("EnemyStopButton");
    menu.CloseDebugger();
    // Kept so that the wait below can't take the first run, which may still be there for a while,
    // for the second.
    const auto former = RunCoordinator::TryInstance();
    engine::LoadSceneFile("CourseEditor");
    stage.hand.Tap("StartRun", 20);
    const auto isRunning = [&] {
        const auto next = RunCoordinator::TryInstance();
        return next && next != former && next->WasRunning.Value() && !EnemyManager::Instance().EnemyList().empty();
    };
    // Longer than the first wait, since it lasts until an enemy has come as well.
    for (int i = 0; i < 3600 && !isRunning(); ++i) stage.Frame();
    ASSERT_TRUE(isRunning());
    stage.Frames(2);
    // Exactly 0: the clock has been held since the run began, not stopped a moment later.
    EXPECT_EQ(RunCoordinator::Instance().StageTimer().ElapsedTime(), 0);  // all switches still say ON
    EXPECT_TRUE(RunCoordinator::Instance().MyPlayer()->Hits().IsInvincible());
    EXPECT_FALSE(EnemyManager::Instance().EnemyList().front()->Behaviour()->IsEnabled());
}

// A rush asks for it.
TEST(DebugMenuInARun, StaysClosedHoweverFastThumbsTap)
{
    TestStage stage;
    auto& menu = DebuggerManager::Instance();
    auto& input = engine::Input::Current();
    // The first 15 taps come from finger 0 alone. From tap 15 on, fingers 1 and 0 take turns, and
    // each is lifted two frames after the other has come down, so two fingers overlap as with fast
    // thumbs. Releasing a finger that isn't down, as at tap 0, is part of it.
    for (int tap = 0; tap < 30; ++tap) {
        const int thumb = tap < 15 ? 0 : tap % 2;
        input.Press(thumb, {300, 600});
        stage.Frames(2);
        input.Release(1 - thumb, {300, 600});
        if (tap < 15) input.Release(thumb, {300, 600});
        stage.Frames(2);
    }
    EXPECT_FALSE(menu.Self().Find("DebuggerObject")->IsActive());
}

// The counterpart to the test above: the fingers come down in the same frame, side by side at x =
// 100, 150 and 200, and leave together, three times over.
TEST(DebugMenuInARun, OpensByThreeTapsWithThreeFingers)
{
    TestStage stage;
    auto& menu = DebuggerManager::Instance();
    auto& input = engine::Input::Current();
    for (int tap = 0; tap < 3; ++tap) {
        for (int finger = 0; finger < 3; ++finger) input.Press(finger, {100.0f + 50 * finger, 200});
        stage.Frames(3);
        for (int finger = 0; finger < 3; ++finger) input.Release(finger, {100.0f + 50 * finger, 200});
        stage.Frames(3);
    }
    EXPECT_TRUE(menu.Self().Find("DebuggerObject")->IsActive());
}
