/*
 * Checks the words that a skill's effect and a treasure hunt's mission are turned into, value by
 * value.
 */
#include <gtest/gtest.h>

#include "game/data/skill_effect_types.h"
#include "game/ingame/skill_cut_in.h"
#include "game/ingame/treasure_hunter_mission_text.h"

using namespace Orvane;

TEST(RunTexts, TellWhatASkillGives)
{
    using enum SkillEffectFactory::EffectType;
    // One value reads differently by effect: 0.3 becomes a percentage, 3 shields stay 3, but 3
    // guards are told as 2 left. An effect without words gives an empty text.
    const struct {
        SkillEffectFactory::EffectType effect;
        float value;
        const char* text;
    } cases[] = {{State_GoodStatus_BossDamageUp, 0.3f, "30%"},
                 {State_GoodStatus_EventShieldBreak, 3, "3回"},
                 {State_GoodStatus_EventGuardSpecial, 3, "残2回"},
                 {State_Buff_Normal, 3, ""}};
    for (const auto& [effect, value, text] : cases) {
        EXPECT_EQ(SkillCutIn::ConvertItemSkillEffectValue({.EffectValue = value, .EffectType = effect}), text);
    }
}

TEST(RunTexts, TellTheMissionOfABoss)
{
    using Texts = BonusStageMissionInBattle;
    using enum TreasureHunterMission;
    // The number goes into the text as it is; for NONE even a given 60 leaves it empty.
    EXPECT_EQ(Texts::GetSubBossMissionText(TreasureHunterSubMission::TimerCount, 60), "60カウント以内に、");
    EXPECT_EQ(Texts::GetSubBossMissionText(TreasureHunterSubMission::NONE, 60), "");
    EXPECT_EQ(Texts::GetBossMissionText(SpecifiedBossHP, 30), "ボスのHPを30％以上削る");
    EXPECT_EQ(Texts::GetBossMissionText(SpecifiedMyHP, 50), "自チームのHPを50％以上で勝利する");
    EXPECT_EQ(Texts::GetBossMissionText(DamageRush, 50000), "ラッシュで50000以上のダメージを与える");
}
