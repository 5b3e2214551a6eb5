/*
 * Piles snow on a hero during a course, by direct calls and through a blizzard, and checks when he
 * becomes a snow man and when he is free again. His state is asked of the party's state manager,
 * the heaps of the snow controller, and his frozen pose is read from the time scale of his figure.
 * The steps share one party and one clock, so their order and the seconds between them matter.
 */
#include "game/ingame/player_snow_man_state_controller.h"

#include <gtest/gtest.h>

#include "engine/scenery/world_figure.h"
#include "game/combat/state_manager.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/character.h"
#include "game/player/figure_weight.h"
#include "game/player/player_controller.h"
#include "tests/enemies/course.h"

using namespace Orvane;

TEST(SnowMan, StandsStillUntilTimeOrABlowBreaksHim)
{
    EnemyCourse course;
    course.Begin();
    course.Pass(1s);
    const auto party = EnemyCourse::Run().MyPlayer();
    const auto snow = party->Get<PlayerSnowManStateController>();
    ASSERT_TRUE(snow);
    const auto isSnowMan = [&] {
        // Asking takes 0.1 s of the run, and this counts in the sums below.
        course.Pass(0.1s);  // states come in turn
        return party->GetStateManager().IsSnowMan(*party->CurrentStatus().Value());
    };

    snow->AccumulateSnow(1, 0, true);
    snow->AccumulateSnow(1, 0, true);
    EXPECT_EQ(snow->SnowManAccumulateLevel(), 2);
    EXPECT_FALSE(isSnowMan());
    // Two heaps leave him free and the third makes him a snow man.
    snow->AccumulateSnow(1, 0, true);
    EXPECT_TRUE(isSnowMan());
    snow->AccumulateSnow(1, 0, false);  // a blizzard leaves him alone
    EXPECT_EQ(snow->SnowManAccumulateLevel(), 0);
    const auto figure = party->CurrentCharacter().MotionController().Get<WorldFigure>();
    // This short stop is over well within the next 0.2 s, and its end must not set the figure
    // going again while the snow holds him.
    party->CurrentCharacter().Weight().Stop(0.08f);  // a hit is felt
    course.Pass(0.2s);
    EXPECT_EQ(figure->TimeScale, 0);
    course.Pass(2.2s);
    EXPECT_TRUE(isSnowMan());
    // Since the third heap 2.6 s have gone by, the checks included. This step and the next check
    // make it 4.4 s, and by then he must be free.
    course.Pass(1.7s);
    EXPECT_FALSE(isSnowMan());
    EXPECT_EQ(figure->TimeScale, 1);

    snow->SetBlizzard(3, 0.5f, 1, 0);
    // One heap falls every 0.5 s: those of 0.5 and 1.0 s are down by now, and the third comes at
    // 1.5 s, within the next step.
    course.Pass(1.3s);
    EXPECT_EQ(snow->SnowManAccumulateLevel(), 2);
    course.Pass(0.5s);
    EXPECT_TRUE(isSnowMan());
    snow->ResetSnow();
    EXPECT_FALSE(isSnowMan());

    snow->SetBlizzard(0.8f, 0.5f, 1, 0);
    // A blizzard of 0.8 s has room for the heap at 0.5 s but not for one at 1.0 s.
    course.Pass(2s);
    EXPECT_EQ(snow->SnowManAccumulateLevel(), 1) << "it is over";
    EnemyCourse::Run().Events.CharaChangeEvent.OnNext(InGameEvents::InputDirection::Right);
    EXPECT_EQ(snow->SnowManAccumulateLevel(), 0) << "there is none on the next hero";

    // The winner is seen as he is.
    snow->AccumulateSnow(3, 0, true);
    EXPECT_TRUE(isSnowMan());
    const auto heaps = party->Self().Find("SnowMen");
    const auto isInSnow = [&] {
        return std::ranges::any_of(heaps->Children(), [](const auto* heap) { return heap->IsActive(); });
    };
    EXPECT_TRUE(isInSnow());
    // The heaps vanish within this call, while the figure is given 0.1 s to move again.
    party->OnChangeBuffEffectActive.OnNext(false);
    EXPECT_FALSE(isInSnow());
    course.Pass(0.1s);
    EXPECT_EQ(figure->TimeScale, 1);
}
