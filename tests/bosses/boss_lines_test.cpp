/*
 * Shows a damage number at four places around a speech bubble and measures how far it is shifted
 * to make way.
 */
#include "game/bosses/boss_lines.h"

#include <gtest/gtest.h>

#include "engine/object/template.h"
#include "game/combat/damage_calculator.h"
#include "game/combat/damage_display.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

// Numbers make way, but one needn't look for them far away.
TEST(WorldBubble, IsFreeOfNumbers)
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
        // At -9 the number is clear of the bubble and must stay; from -2.5 to 2.5 it must move,
        // but by less than 3.
        EXPECT_EQ(moved > 0, x > -9) << x;
        EXPECT_LT(moved, 3) << x;
    }
}
