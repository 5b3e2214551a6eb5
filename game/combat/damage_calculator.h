#pragma once

#include <optional>

#include "engine/core/color.h"
#include "engine/core/geometry.h"
#include "game/combat/status.h"

namespace Orvane {

// How a blow strikes.
struct Blow {
    float SkillRate = 1;
    Models::Attributes Attribute = Models::Attributes::Nothing;
    Models::WeaponType Weapon = Models::WeaponType::None;
    std::optional<DamageSourceType> Source = std::nullopt;  // none: the attacker's own
    bool IsActiveKnockBack = true;
    bool IsRushTap = false;
};

// The formula of all blows. Its weights are content: Configurations/DamageCalculatorSettings.
struct DamageCalculator {
    float AttackerATKRate = 0;
    float DefenderDEFRate = 0;
    float AttributeMinAdd = 0;  // against one that resists the attribute
    float AttributeMaxAdd = 0;  // against one that is weak to it
    float CriticalRate = 0;
    float CriticalDamageAdd = 0;
    float RandomMin = 0;
    float RandomMax = 0;
    float AllOutDamageRate = 0;  // of a tap in the rush
    float ContactDamageRate = 0;
    std::string WeakDamageDisplay;  // the templates of the numbers
    std::string NormalDamageDisplay;
    std::string ResistDamageDisplay;
    float AdditionalAttackDelay = 0;  // seconds between the numbers of one attack
    Vector3 AdditionalAttackDisplayOffset;

    static const DamageCalculator& Instance();

    // States of both take their chance and are used up.
    DamageInfo CalculateNormalDamage(const Status& attacker, const Status& defender, const Blow& blow) const;
    float ExpectDamage(const Status& attacker, const Status& defender, const Blow& blow) const;  // without chance

    float GetBareDamage(const Status& attacker, const Status& defender, const Blow& blow) const;  // of any attribute

    static DamageType GetDamageType(Models::Attributes attacker, Models::Attributes defender);
    float GetAttributeAdd(DamageType type) const;

    // Lets the numbers of one attack spring up over whoever took it.
    void DisplayDamage(const std::vector<DamageInfo>& infos, Entity& followed, const Vector3& offset,
                       const Color& color = Color::White, float size = 1, float delay = 0) const;

    // One tap of the own party's main character on the boss. Only during a rush.
    DamageInfo GetRushOnceDamage() const;
    std::int32_t GetSkipRushOnceDamage(int taps) const;
    static void AddAllOutAllDamage(std::int32_t damage);
    static std::int32_t GetRushAllDamage();
    static void ResetRushAllDamage();
};

}
