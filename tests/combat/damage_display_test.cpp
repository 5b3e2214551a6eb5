/*
 * Sends two hits on one foe through the shared calculator and follows their number entities over
 * time until none is left.
 */
#include "game/combat/damage_display.h"

#include <gtest/gtest.h>

#include "game/combat/damage_calculator.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

// Numbers come one after the other, ride along with whoever was hit, and go.
TEST(DamageDisplay, FollowsWhoWasHit)
{
    TestStage stage;
    auto& foe = stage.World().NewEntity("Foe");
    // The first hit is critical and shows CriticalDisplay; the second becomes the chase number and
    // appears only after a delay.
    DamageCalculator::Instance().DisplayDamage({{12, DamageType::Weak, {}, true, true}, {7}}, foe, {0, 1, 0});
    const auto numbers = [&] { return stage.World().FindAll<DamageDisplay>(false); };
    stage.Frame();
    ASSERT_EQ(numbers().size(), 1u);
    const auto first = numbers()[0];
    EXPECT_EQ(first->Get<WorldText>()->Text, "12");
    EXPECT_TRUE(first->Self().Find("CriticalDisplay")->IsActive());
    EXPECT_FALSE(first->Self().Find("ChaseDisplay")->IsActive());

    foe.place.position.x = 5;
    stage.Pass(200ms);
    ASSERT_EQ(numbers().size(), 2u);
    EXPECT_TRUE(numbers()[1]->Self().Find("ChaseDisplay")->IsActive());
    // The foe moved to x = 5 and the offset {0, 1, 0} adds nothing to x.
    EXPECT_FLOAT_EQ(first->Place().WorldPosition().x, 5);
    foe.Destroy();
    stage.Pass(1s);
    EXPECT_TRUE(stage.World().FindAll<DamageDisplay>().empty());
}
