#include "game/combat/damage_display.h"

#include <gtest/gtest.h>

#include "engine/object/template.h"
#include "game/combat/damage_calculator.h"
#include "game/ingame/boss_lines.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

// Numbers come one after the other, ride along with whoever was hit, and go.
TEST(DamageDisplay, FollowsWhoWasHit)
{
    TestStage stage;
    auto& foe = stage.World().NewEntity("Foe");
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
    EXPECT_FLOAT_EQ(first->Place().WorldPosition().x, 5);
    foe.Destroy();
    stage.Pass(1s);
    EXPECT_TRUE(stage.World().FindAll<DamageDisplay>().empty());
}

// Nor does one have to look for it far away.
TEST(DamageDisplay, LeavesFreeWhatIsSaid)
{
    for (const float x : {-9.0f, -2.5f, 0.0f, 2.5f}) {
        TestStage stage;
        auto& foe = stage.World().NewEntity("Foe");
        engine::Instantiate("Run/Bubble").SetActive(true);
        stage.Frame();
        DamageCalculator::Instance().DisplayDamage({{890}}, foe, {x, 1, 0});
        stage.Pass(200ms);
        const auto number = stage.World().FindAll<DamageDisplay>(false).front()->Get<WorldText>();
        const float moved = number->Shift.Length();
        EXPECT_EQ(moved > 0, x > -9) << x;
        EXPECT_LT(moved, 3) << x;
    }
}
