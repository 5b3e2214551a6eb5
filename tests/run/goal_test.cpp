#include <gtest/gtest.h>

#include <random>

#include "tests/run/run_member.h"
#include "tests/support/game_stage.h"

using namespace Orvane;

// Somebody swipes and jumps by lot, with real touches, and never tires. Whatever he runs into, falls off or is held by:
// no course may keep him from its goal, or from the boss before it.
TEST(Courses, LeadEvenTheClumsiestToTheirGoal)
{
    for (const auto* id : {"STG1001001", "STG1001002", "STG1001004", "STG1001005", "STG1001006", "STG2001003",
                           "STG3001003", "STG6002003", "STG6003900"}) {
        SCOPED_TRACE(id);
        GameStage stage;
        Instantiate("InGame/Controls");
        RunMember member(id);
        stage.Pass(1s);
        ASSERT_TRUE(member.IsLoaded());
        member.Spawn();
        stage.Pass(0.5s);
        member.SetUp();
        stage.Pass(0.5s);
        member.Start();

        auto& run = member.Run();
        std::mt19937 lot(1);
        while (run.WasRunning.Value() && !run.IsBossBattle.Value()) {
            const auto what = lot() % 4;
            if (what < 2) stage.hand.Swipe(what == 0 ? "left" : "right", "Course");
            if (what == 2) stage.hand.Tap("JumpButton");
            stage.Pass(0.6s);
            run.Hp.Set(run.MaxHp.Value());
        }
        EXPECT_TRUE(run.IsAllCompleted.Value() || run.IsBossBattle.Value()) << "it ended at " << run.BasePosition();
    }
}
