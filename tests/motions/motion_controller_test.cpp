/*
 * Checks how the animation controllers start, refuse, replace and finish actions, and how a
 * blinking figure changes its material. A figure is instantiated from a template, its controller
 * is asked for an action, and the motion then shown is compared along with the completion flag of
 * the returned handle. Time passes only in the frames that Run and Make give to the stage, so
 * checks with no such call between them see what takes effect at once.
 */
#include <gtest/gtest.h>

#include "engine/object/template.h"
#include "engine/ui/paper_figure.h"
#include "game/motions/animator_animation_controller.h"
#include "game/motions/skeletal_mesh_blinker.h"
#include "game/motions/skeleton_animation_controller.h"
#include "game/motions/skeleton_graphic_animation_controller.h"
#include "tests/support/test_stage.h"

using namespace Orvane;
using namespace engine;

namespace {

struct Motions : testing::Test {
    TestStage stage;

    // Passes whole frames of 0.02. The 0.001 taken off absorbs rounding in the summed steps:
    // Run(0.1) gives five frames, where a sum just below 0.1 would otherwise add a sixth.
    void Run(double seconds)
    {
        for (double t = 0; t < seconds - 0.001; t += 0.02) stage.Frame(0.02);
    }
    // The figure is set only after the template has been instantiated, so one frame is passed
    // before the tests look at the motion. That frame comes before any time a test counts itself.
    Entity& Make(const char* address, const char* figure)
    {
        auto& made = Instantiate(address);
        made.Get<WorldFigure>()->Figure = figure;
        stage.Frame(0.02);
        return made;
    }
    static const std::string& Shown(const Entity& entity) { return entity.Get<WorldFigure>()->Motions().Name(); }
};

}

TEST_F(Motions, AnEnemysActionEndsWithItsLastMotionOrWithAnother)
{
    auto& enemy = Make("Run/EnemyFigure", "EMY7001001");
    const auto controller = enemy.Get<SkeletonAnimationController>();
    EXPECT_EQ(Shown(enemy), "run");
    // A refused action gives null instead of a handle, both for an unknown name and, below, for a
    // lower priority than that of the running action.
    EXPECT_EQ(controller->PlayAction("no such action", 0), nullptr);

    const auto damage = controller->PlayAction("damage", 1);
    EXPECT_EQ(Shown(enemy), "damage");
    EXPECT_EQ(controller->PlayAction("attack", 0), nullptr);  // matters less
    const float length = controller->GetActionDuration("damage");
    EXPECT_GT(controller->GetActionDuration("knockback"), 0);  // listed nowhere, but the figure can do it
    EXPECT_EQ(controller->GetActionDuration("no such action"), 0);
    // Rounded up to whole frames, this stops between about 0.06 and 0.04 before the end of the
    // action. The five frames after it then pass the end by at least 0.03, so both checks hold
    // whatever the length is.
    Run(length - 0.06);
    EXPECT_FALSE(damage->IsCompleted.Value());
    Run(0.1);
    EXPECT_TRUE(damage->IsCompleted.Value());
    EXPECT_EQ(Shown(enemy), "run");

    const auto stunned = controller->PlayAction("stun_start", 0);  // a start, and a loop without end
    Run(5);
    EXPECT_EQ(Shown(enemy), "stunned");
    EXPECT_FALSE(stunned->IsCompleted.Value());
    // The stun was played with 0 and this with -1, yet it is taken up: a stun that loops without
    // end can be left only through another action. One frame later the old handle has to be
    // completed and the new one still running.
    const auto awake = controller->PlayAction("stun_end", -1);
    Run(0.02);
    EXPECT_TRUE(stunned->IsCompleted.Value());
    EXPECT_FALSE(awake->IsCompleted.Value());

    // At a scale of 0 an action stays unfinished however long one waits, while the duration told
    // for it remains the unscaled one.
    controller->SetTimeScale(0);
    Run(5);
    EXPECT_FALSE(awake->IsCompleted.Value());
    EXPECT_FLOAT_EQ(controller->GetActionDuration("damage"), length);
}

TEST_F(Motions, AHeroGoesThroughTheStatesOfHisAnimator)
{
    auto& hero = Make("Run/HeroFigure", "CHR1008001:back");
    const auto controller = hero.Get<AnimatorAnimationController>();
    EXPECT_EQ(Shown(hero), "run");

    const auto jump = controller->PlayAction("jump", 0);
    // Set before the next frame, so the animator already knows of the air when the jump ends: it
    // goes on to "fall" and stays there until the variable is false, then through "land" back to
    // "run".
    controller->SetVariable("is_air", true);
    Run(0.04);
    EXPECT_EQ(Shown(hero), "jump");
    Run(0.7);
    EXPECT_TRUE(jump->IsCompleted.Value());
    EXPECT_EQ(Shown(hero), "fall");
    controller->SetVariable("is_air", false);
    Run(0.04);
    EXPECT_EQ(Shown(hero), "land");
    Run(0.3);
    EXPECT_EQ(Shown(hero), "run");

    const auto skill = controller->PlayAction("skill", 1);
    EXPECT_EQ(controller->PlayAction("jump", 0), nullptr);
    // An equal priority is enough to replace a running action, even the same one. The first handle
    // completes within the call, with no frame between, so whoever waits on it is not left
    // hanging.
    const auto again = controller->PlayAction("skill", 1);
    EXPECT_TRUE(skill->IsCompleted.Value());
    EXPECT_FALSE(again->IsCompleted.Value());

    // Whatever others ask for by name is there.
    const auto known = controller->GetActionNames();
    for (const char* name : {"idle",
                             "idle_L",
                             "appearance",
                             "win",
                             "lose",
                             "stand",
                             "skill",
                             "skill_end",
                             "throw",
                             "damage",
                             "damage_knockback",
                             "stun_start",
                             "stun_end",
                             "lane_left",
                             "lane_right",
                             "lane_left_attack",
                             "lane_right_attack",
                             "charge_attack",
                             "jump",
                             "jump_attack",
                             "dive",
                             "dive_attack"}) {
        // An expectation instead of an assertion, so that one run names every missing action.
        EXPECT_TRUE(std::ranges::find(known, name) != known.end()) << name;
    }
}

TEST_F(Motions, AFigureOnTheScreenFinishesItsRoundUnlessItIsForced)
{
    auto& figure = Instantiate("Templates/UI/Figure");
    const auto paper = figure.Get<PaperFigure>();
    paper->SetFigure("CHR1008001");
    const auto controller = figure.Get<SkeletonGraphicAnimationController>();
    Run(0.1);
    // Without force the round of "idle" goes on, so the name is unchanged right after the call.
    // The forced action below changes it within the call; its name, "launch_home", differs from
    // that of the motion it shows, "jump".
    const auto won = controller->PlayAction("ResultUI_Win", 0);
    EXPECT_EQ(paper->Motions().Name(), "idle");
    const auto hop = controller->ForcePlayAction("launch_home", 0);
    EXPECT_EQ(paper->Motions().Name(), "jump");
    Run(1);
    EXPECT_TRUE(hop->IsCompleted.Value());
    EXPECT_EQ(paper->Motions().Name(), "idle");
}

TEST_F(Motions, BlinkingBeginsAfterAnIntervalAndEndsAtOnce)
{
    auto& hero = Make("Run/HeroFigure", "CHR1008001:back");
    const auto blinker = hero.Get<SkeletalMeshBlinker>();
    // Pale means that the figure has any material override, so the blinker has to remove its
    // override, not just change it, for the figure to count as normal again.
    const auto isPale = [&] { return !hero.Get<WorldFigure>()->MaterialOverrides.empty(); };
    blinker->SetBlink(true);
    EXPECT_FALSE(isPale());
    // The looks fall at 0.08, 0.14 and 0.20 after the start, and expect pale, normal and pale. A
    // steady interval of 0.06, for example, would turn at 0.06, 0.12 and 0.18, just ahead of each
    // look.
    Run(0.08);
    EXPECT_TRUE(isPale());
    Run(0.06);
    EXPECT_FALSE(isPale());
    Run(0.06);
    EXPECT_TRUE(isPale());
    blinker->SetBlink(false);
    EXPECT_FALSE(isPale());
    // Long enough for several more turns, to show that no pending one brings the override back.
    Run(0.2);
    EXPECT_FALSE(isPale());
}
