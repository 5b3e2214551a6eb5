#include "game/combat/damage_calculator.h"

#include <algorithm>
#include <cstdint>

#include "engine/app/content.h"
#include "engine/core/numbers.h"
#include "engine/core/random.h"
#include "framework/assets/template_factory.h"
#include "game/combat/battlefield.h"
#include "game/combat/damage_display.h"
#include "game/combat/state_manager.h"
#include "game/rules/elements.h"

namespace Orvane {

FIELDS(DamageCalculator, AttackerATKRate, DefenderDEFRate, AttributeMinAdd, AttributeMaxAdd, CriticalRate,
       CriticalDamageAdd, RandomMin, RandomMax, AllOutDamageRate, ContactDamageRate, WeakDamageDisplay,
       NormalDamageDisplay, ResistDamageDisplay, AdditionalAttackDelay, AdditionalAttackDisplayOffset)

namespace {

using Models::Attributes;
using Models::WeaponType;

constexpr float LeastShare = 0.1f;  // of the bare damage, whatever the taker resists

// What buffs give and debuffs take, as a share.
float Raise(const Status& status, ParamType param, bool isRushTap = false)
{
    auto& states = status.GetStateManager();
    const float up = states.GetBuffValue(status, param, isRushTap);
    return up - states.GetDebuffValue(status, param);
}

struct Resistance {
    ParamType resist = ParamType::None;
    ParamType penetration = ParamType::None;
};

Resistance Against(Attributes attribute)
{
    switch (attribute) {
        case Attributes::Fire:
            return {ParamType::FireAttributeResist, ParamType::FireAttributePenetration};
        case Attributes::Water:
            return {ParamType::WaterAttributeResist, ParamType::WaterAttributePenetration};
        case Attributes::Tree:
            return {ParamType::TreeAttributeResist, ParamType::TreeAttributePenetration};
        case Attributes::Light:
            return {ParamType::LightAttributeResist, ParamType::LightAttributePenetration};
        case Attributes::Darkness:
            return {ParamType::DarknessAttributeResist, ParamType::DarknessAttributePenetration};
        default:
            return {};
    }
}

Resistance Against(WeaponType weapon)
{
    switch (weapon) {
        case WeaponType::None:
            return {ParamType::NoneWeaponResist, ParamType::NoneWeaponPenetration};
        case WeaponType::Slash:
            return {ParamType::SlashWeaponResist, ParamType::SlashWeaponPenetration};
        case WeaponType::Strike:
            return {ParamType::StrikeWeaponResist, ParamType::StrikeWeaponPenetration};
        case WeaponType::Thrust:
            return {ParamType::ThrustWeaponResist, ParamType::ThrustWeaponPenetration};
        case WeaponType::Magical:
            return {ParamType::MagicalWeaponResist, ParamType::MagicalWeaponPenetration};
    }
    return {};
}

// What is left of the defender's resistance behind the attacker's penetration; never less than nothing.
float Resist(const Status& attacker, const Status& defender, const Resistance& against)
{
    if (against.resist == ParamType::None) return 0;
    const float penetration = Raise(attacker, against.penetration);
    return std::max(Raise(defender, against.resist) - penetration, 0.0f);
}

// The share that states for one attribute add up to.
float Share(const Status& status, StateType type, Attributes attribute)
{
    float share = 0;
    if (attribute == Attributes::Nothing) return 0;
    return status.GetStateManager().Apply(status, type, static_cast<int>(attribute), share) ? share : 0;
}

}

const DamageCalculator& DamageCalculator::Instance()
{
    struct Loaded {
        const DamageCalculator& one = Settings<DamageCalculator>("Configurations/DamageCalculatorSettings");
    };
    return Own<Loaded>().one;
}

float DamageCalculator::GetBareDamage(const Status& attacker, const Status& defender, const Blow& blow) const
{
    const auto attack = static_cast<float>(attacker.GetATK());
    const auto defence = static_cast<float>(defender.GetDEF());
    const float raisedAttack = attack + Raise(attacker, ParamType::ATK, blow.IsRushTap) * attack;
    const float raisedDefence = defence + Raise(defender, ParamType::DEF) * defence;
    return std::max(AttackerATKRate * raisedAttack - DefenderDEFRate * raisedDefence, 0.0f) * blow.SkillRate;
}

float DamageCalculator::ExpectDamage(const Status& attacker, const Status& defender, const Blow& blow) const
{
    const auto type = GetDamageType(blow.Attribute, defender.GetAttributes());
    return GetBareDamage(attacker, defender, blow) * GetAttributeAdd(type);
}

DamageInfo DamageCalculator::CalculateNormalDamage(const Status& attacker, const Status& defender,
                                                   const Blow& blow) const
{
    const float resisted =
        Resist(attacker, defender, Against(blow.Attribute)) + Resist(attacker, defender, Against(blow.Weapon));
    const float rateUp = Raise(attacker, ParamType::CriticalRate, blow.IsRushTap);
    const float damageUp = Raise(attacker, ParamType::CriticalDamageRate, blow.IsRushTap);
    const float rateDown = Raise(defender, ParamType::CriticalRateResist);
    const float damageDown = Raise(defender, ParamType::CriticalDamageResistRate);

    const float base = GetBareDamage(attacker, defender, blow);
    const auto type = GetDamageType(blow.Attribute, defender.GetAttributes());
    const bool isCritical = SharedRandom().Value() <= CriticalRate + rateUp - rateDown;
    const float critical = isCritical ? damageUp + CriticalDamageAdd - damageDown : 1;
    const float spread = SharedRandom().Range(RandomMin, RandomMax);

    float damage = std::max(base * (GetAttributeAdd(type) - resisted) * critical * spread, base * LeastShare);
    if (blow.IsRushTap) damage *= Own<Battlefield>().AttackRateOneTap;
    damage += 1;
    damage += damage * Share(attacker, StateType::DamageUp, blow.Attribute);
    damage = std::max(damage - damage * Share(defender, StateType::DamageCut, blow.Attribute), 0.0f);
    attacker.GetStateManager().Apply(attacker, StateType::SimpleDamageUp, 0, damage);
    if (blow.IsRushTap) attacker.GetStateManager().Apply(attacker, StateType::RushDamageUp, 0, damage);

    return {.Damage = ToInt32(damage),
            .DamageType = type,
            .SourceType = blow.Source.value_or(attacker.GetDamageSourceType()),
            .IsActiveKnockBack = blow.IsActiveKnockBack,
            .IsCritical = isCritical};
}

DamageType DamageCalculator::GetDamageType(Attributes attacker, Attributes defender)
{
    if (Rules::IsStrongAgainst(attacker, defender)) return DamageType::Weak;
    return Rules::IsStrongAgainst(defender, attacker) ? DamageType::Resist : DamageType::Normal;
}

float DamageCalculator::GetAttributeAdd(DamageType type) const
{
    return type == DamageType::Weak ? AttributeMaxAdd : type == DamageType::Resist ? AttributeMinAdd : 1;
}

void DamageCalculator::DisplayDamage(const std::vector<DamageInfo>& infos, Entity& followed, const Vector3& offset,
                                     const Color& color, float size, float delay) const
{
    auto at = followed.place.WorldPosition() + offset;
    for (const auto& info : infos) {
        const auto& original = info.DamageType == DamageType::Weak     ? WeakDamageDisplay
                               : info.DamageType == DamageType::Resist ? ResistDamageDisplay
                                                                       : NormalDamageDisplay;
        const auto display = TemplateFactory::Clone<DamageDisplay>(original);
        display->Place().SetWorldPosition(at);
        display->Initialize(info, &followed, &info != &infos.front(), delay);
        display->Dress(color, size);
        at = at + AdditionalAttackDisplayOffset;
        delay += AdditionalAttackDelay;
    }
}

// ---- The rush ----

DamageInfo DamageCalculator::GetRushOnceDamage() const
{
    const auto& field = Own<Battlefield>();
    const auto& attacker = *field.MyParty->CurrentStatus().Value();
    return CalculateNormalDamage(attacker, *field.Target,
                                 {.SkillRate = AllOutDamageRate,
                                  .Attribute = attacker.GetAttributes(),
                                  .Weapon = attacker.GetWeaponType(),
                                  .IsRushTap = true});
}

std::int32_t DamageCalculator::GetSkipRushOnceDamage(int taps) const
{
    return ToInt32(static_cast<double>(taps) * GetRushOnceDamage().Damage);
}

void DamageCalculator::AddAllOutAllDamage(std::int32_t damage)
{
    auto& all = Own<Battlefield>().AllRushDamage;
    all = ToInt32(static_cast<double>(all) + damage);
}
std::int32_t DamageCalculator::GetRushAllDamage() { return Own<Battlefield>().AllRushDamage; }
void DamageCalculator::ResetRushAllDamage() { Own<Battlefield>().AllRushDamage = 0; }

}
