/*
 * Turns one row of a skill's effects into a behaviour that can be applied to a target.
 * CreateBehaviour offers the row to three readers in turn: ReadState for lasting states, ReadBlow
 * for calculated attacks and ReadAction for the rest, and throws if none knows the code. What a
 * reader finds is packed into the Apply function, with a Disapply for states alone. Table values
 * are read once, at creation, while amounts that depend on life, hits or the taker are worked out
 * at each application. ExpectCost uses the first two readers to estimate a skill's damage
 * beforehand.
 */
#include <cmath>

#include "engine/app/engine.h"
#include "engine/core/numbers.h"
#include "game/combat/battlefield.h"
#include "game/combat/damage_calculator.h"
#include "game/combat/effect_values.h"
#include "game/combat/skill_effect_behaviour.h"
#include "game/combat/state_manager.h"
#include "game/data/skill_effect_types.h"
#include "game/sound/sound_player.h"

// What the codes of the skill tables do. Each effect reads its values from places of its own.
namespace Orvane {

namespace {

using SkillEffectFactory::EffectType;

// ---- Effects that add a state ----

// Of what a shield's strength is a share.
enum class ReferenceType : std::int32_t {
    None = 0,
    TeamMaxHPRate = 1,
    TeamHPRate = 2,
    PartyMaxHPRate = 3,
    OwnerMaxHPRate = 4
};

float CharacterHP(const Status& status)
{
    const auto character = status.Self().Get<ICharacter>();
    return character ? static_cast<float>(character->GetCharacterHP()) : 0;
}

// Rounded down; but 0.21 of 2400 is 504, although no float is exactly 0.21.
float PartOf(float whole, float share) { return std::floor(whole * share + 0.001f); }

// Works out a shield's strength when it is given, from the life totals of that moment. A value of
// 0.1 with PartyMaxHPRate and members of 1000, 1200 and 800 gives 300. Without a reference the
// value is the amount itself.
float ShieldValue(const Status& owner, ReferenceType reference, float value)
{
    const auto& field = Own<Battlefield>();
    switch (reference) {
        case ReferenceType::TeamMaxHPRate:
            return PartOf(static_cast<float>(field.MaxHp.Value()), value);
        case ReferenceType::TeamHPRate:
            return std::floor(value + static_cast<float>(field.Hp.Value()));  // a sum
        case ReferenceType::PartyMaxHPRate: {
            float all = 0;
            if (!field.MyParty) return 0;
            for (const auto& status : field.MyParty->GetStatuses()) all += CharacterHP(*status);
            return PartOf(all, value);
        }
        case ReferenceType::OwnerMaxHPRate:
            return PartOf(CharacterHP(owner), value);
        default:
            return std::floor(value);
    }
}

// The party's own target kinds make a state that acts for the party.
RangeType RangeOf(TargetType target)
{
    // Asked only for states that AlwaysActsForParty doesn't claim already.
    const bool isParty = target == TargetType::MyParty || target == TargetType::OtherParty ||
                         target == TargetType::AllParty || target == TargetType::TriggeredParty;
    return isParty ? RangeType::Party : RangeType::Member;
}

// A state as the table describes it. ReadState fills in what comes from the row's values; AddState
// adds the owner, the skill and the invoker before it is handed to a target.
struct StateEffect {
    StateSerializeObject record;
    ShowIconType icon = ShowIconType::None;  // for characters only
    ReferenceType reference = ReferenceType::None;
    bool isShield = false;
};

template<class E> std::int16_t Param(E value) { return static_cast<std::int16_t>(value); }

// These kinds say no range: their states always act for the party, whatever the target.
bool AlwaysActsForParty(StateType type)
{
    switch (type) {
        case StateType::DamageUp:
        case StateType::DamageCut:
        case StateType::AntiBadStatus:
        case StateType::FallDamageCut:
        case StateType::AntiTrap:
        case StateType::RushDamageUp:
        case StateType::SimpleDamageUp:
        case StateType::RushBuff:
            return true;
        default:
            return false;
    }
}

// Reads the values of a state effect, or gives nothing if the code belongs to no state, so that
// the caller can try the next reader. The cases order their places differently, so a place must
// not be assumed from a neighbouring case.
std::optional<StateEffect> ReadState(EffectType type, const EffectValues& values)
{
    const auto param = [&](std::size_t place) { return static_cast<std::int16_t>(values.Int(place)); };
    const auto rate = [&](std::size_t place) { return values.Rate(place); };
    const auto number = [&](std::size_t place) { return static_cast<float>(values.Int(place)); };
    // Most begin with their time.
    const auto state = [&](StateType kind, std::int16_t what, float value, int chance, ShowIconType icon) {
        // A chance of 10000 is a full one. It is clamped before it is narrowed: 12000 becomes
        // 10000, and 70000 would otherwise not fit 16 bits.
        return StateEffect{.record = {.Time = values.Seconds(1),
                                      .Value = value,
                                      .StateType = kind,
                                      .ParamType = what,
                                      .SuccessRate = static_cast<std::int16_t>(Clamp(chance, 0, 10000))},
                           .icon = icon};
    };
    constexpr int always = 10000;
    constexpr auto silent = ShowIconType::None;
    constexpr auto added = ShowIconType::Added;
    constexpr auto applied = ShowIconType::Applied;

    switch (type) {
        case EffectType::State_Buff_Normal:
            return state(StateType::Buff, param(2), rate(3), always, added);
        case EffectType::State_Debuff_Normal:
            return state(StateType::Debuff, param(2), rate(3), always, ShowIconType::OnTrigger);
        case EffectType::State_Buff_Permanent:
            // A permanent state has no time, so its kind and rate move up to places 1 and 2. Time
            // and SuccessRate keep the record's own defaults.
            return StateEffect{.record = {.Value = rate(2), .StateType = StateType::Buff, .ParamType = param(1)},
                               .icon = added};
        case EffectType::State_Debuff_Parmanent:
            return StateEffect{.record = {.Value = rate(2), .StateType = StateType::Debuff, .ParamType = param(1)},
                               .icon = ShowIconType::OnTrigger};
        case EffectType::State_GoodStatus_DamageUp:
            return state(StateType::DamageUp, param(2), rate(3), values.Int(4), added);
        case EffectType::State_GoodStatus_BossDamageUp:
            return state(StateType::DamageUp, param(2), rate(3), always, added);
        case EffectType::State_GoodStatus_DamageCut:
            return state(StateType::DamageCut, param(2), rate(3), values.Int(4), added);
        case EffectType::State_GoodStatus_AdditionalAttack:
            // The chance comes first here: place 2 holds it and place 3 the amount, a plain number
            // that HitCount later draws on.
            return state(StateType::AdditionalAttack, 0, number(3), values.Int(2), silent);
        case EffectType::State_GoodStatus_Shield: {
            const auto reference = values.Kind<ReferenceType>(2);
            // Place 2 decides how place 3 is read: without a reference it is a plain amount such
            // as 500, with one it is a rate. The final strength waits until the shield is given,
            // because the life it depends on can change before then.
            auto shield =
                state(StateType::Shield, 0, reference == ReferenceType::None ? number(3) : rate(3), always, silent);
            shield.reference = reference;
            shield.isShield = true;
            return shield;
        }
        case EffectType::State_GoodStatus_LiftArmor:
            return state(StateType::LiftArmor, 0, 0, always, added);
        case EffectType::State_GoodStatus_AntiBadStatus:
            return state(StateType::AntiBadStatus, param(2), 0, values.Int(3), applied);
        case EffectType::State_GoodStatus_AntiKnockback:
            return state(StateType::AntiKnockBack, 0, 0, values.Int(2), applied);
        case EffectType::State_GoodStatus_FallDamageCut:
            return state(StateType::FallDamageCut, 0, rate(2), always, applied);
        case EffectType::State_GoodStatus_Reflection:
            return state(StateType::Reflection, 0, rate(2), always, silent);
        case EffectType::State_GoodStatus_AntiTrap:
            return state(StateType::AntiTrap, param(2), 0, values.Int(3), silent);
        case EffectType::State_GoodStatus_ShieldBreak:
            return state(StateType::ShieldBreak, 0, rate(2), values.Int(3), added);
        case EffectType::State_GoodStatus_EventShieldBreak:
            // The same state as above with its places swapped: chance at 2, rate at 3.
            return state(StateType::ShieldBreak, 0, rate(3), values.Int(2), added);
        case EffectType::State_GoodStatus_AntiAttributeAttack:
            return state(StateType::AntiAttributeAttack, param(2), number(3), values.Int(4), applied);
        case EffectType::State_GoodStatus_RushDamageUp:
            return state(StateType::RushDamageUp, 0, rate(2), values.Int(3), added);
        case EffectType::State_GoodStatus_SimpleDamageUp:
            return state(StateType::SimpleDamageUp, 0, rate(2), always, added);
        case EffectType::State_GoodStatus_GuardSpecialAttack:
        case EffectType::State_GoodStatus_EventGuardSpecial: {
            const auto source = SkillEffectFactory::ConvertDamageType(values.Int(2));
            return state(StateType::GuardSpecialAttack, Param(source), number(3), always,
                         source == DamageSourceType::SpecialAttack ? ShowIconType::BeforeSpecialAttack : silent);
        }
        case EffectType::State_GoodStatus_RushBuff:
            return state(StateType::RushBuff, param(2), rate(3), always, ShowIconType::StartRush);
        case EffectType::State_BadStatus: {
            // Place 4 is the value of one interval and place 3 the interval's length.
            // DamageWhileItLasts needs both for its estimate.
            auto bad = state(StateType::BadStatus, param(2), number(4), always, silent);
            bad.record.Interval = values.Seconds(3);
            return bad;
        }
        default:
            return std::nullopt;
    }
}

// Completes the record and stores the functions that give the state to a target and take it away.
// The owner must exist, as CreateBehaviour has checked. The behaviour's ShowIconType must be set
// before the call, since it is copied into the record here.
void AddState(SkillEffectBehaviour& behaviour, StateEffect effect, std::size_t index)
{
    auto& record = effect.record;
    record.Owner = OwnerReference::Of(*behaviour.Owner);
    record.SkillID = behaviour.SkillID;
    record.EffectIndex = static_cast<std::int16_t>(index);
    record.RangeType = AlwaysActsForParty(record.StateType) ? RangeType::Party : RangeOf(behaviour.TargetType);
    record.SkillType = behaviour.SkillType;
    record.ShowIconType = behaviour.ShowIconType;
    record.InvokerPlayerNum = static_cast<std::int16_t>(behaviour.Owner->GetPlayerNum());
    record.InvokerCharacterIndex = static_cast<std::int16_t>(behaviour.Owner->GetCharacterIndex());

    // Works on a fresh copy for each target, because a shield's share is overwritten by its
    // strength: a stored 0.1 that became 300 would be taken as a share the next time. The owner is
    // dereferenced without a check and so relies on the one in ApplyTo.
    behaviour.Apply = [effect, owner = behaviour.Owner](Entity& target, bool isPermanent) {
        const auto status = target.Get<Status>();
        if (!status) return;
        auto record = effect.record;
        record.IsPermanent = isPermanent;
        if (effect.isShield) record.Value = ShieldValue(*owner, effect.reference, record.Value);
        status->OnAddState(record);
    };
    // The request names the skill's id alone, not the effect that made the state.
    behaviour.Disapply = [skillID = behaviour.SkillID](Entity& target) {
        if (const auto status = target.Get<Status>()) status->OnRemoveState(RemoveStateInfo::OfSkill(skillID));
    };
}

// ---- Effects that hurt ----

template<class F> void Hurt(const Ref<Status>& dealer, Entity& target, F strike, int count = 1)
{
    // All hits are collected in one event and handed over together, so three hits reach the taker
    // in a single ApplyDamage. The strike function runs anew for each hit and can return a
    // different result each time.
    const auto taker = target.Get<Status>();
    if (!taker) return;
    DamageEvent event{.Dealer = dealer, .Taker = taker};
    for (int i = 0; i < count; ++i) event.Infos.push_back(strike(*taker));
    taker->ApplyDamage(event);
}

// Starts from one hit and lets the attacker's AdditionalAttack states change the number. It is
// asked at the time of the strike, so states gained after the skill was created count.
int HitCount(const Status& attacker)
{
    float count = 1;
    attacker.GetStateManager().Apply(attacker, StateType::AdditionalAttack, 0, count);
    return ToInt32(count);
}

// Reads an attack whose damage the calculator works out, or gives nothing for other codes. The
// rate is at place 1 in each case. Weapon and attribute are those the owner has at this reading,
// unless the row names its own.
std::optional<Blow> ReadBlow(EffectType type, const EffectValues& values, const Status& owner)
{
    // Place 0 means that the row has no such value. So blow(2, 3, true) reads weapon and attribute
    // from places 2 and 3, while blow(0, 2, true) takes the owner's weapon and reads the attribute
    // from place 2.
    const auto blow = [&](std::size_t weapon, std::size_t attribute, bool isKnockBack) {
        return Blow{.SkillRate = values.Rate(1),
                    .Attribute = attribute ? values.Kind<Models::Attributes>(attribute) : owner.GetAttributes(),
                    .Weapon = weapon ? values.Kind<Models::WeaponType>(weapon) : owner.GetWeaponType(),
                    .IsActiveKnockBack = isKnockBack};
    };
    switch (type) {
        case EffectType::Event_Damage_Normal:
            return blow(0, 0, true);
        case EffectType::Event_Damage_Normal_NoKnockBack:
            return blow(0, 0, false);
        case EffectType::Event_Damage_SelectWeapon:
            return blow(2, 0, true);
        case EffectType::Event_Damage_SelectWeapon_NoKnockBack:
            return blow(2, 0, false);
        case EffectType::Event_Damage_SelectAttribute:
            return blow(0, 2, true);
        case EffectType::Event_Damage_SelectAttribute_NoKnockBack:
            return blow(0, 2, false);
        case EffectType::Event_Damage_SelectWeaponAndAttribute:
            return blow(2, 3, true);
        case EffectType::Event_Damage_SelectWeaponAndAttribute_NoKnockBack:
            return blow(2, 3, false);
        case EffectType::Event_Damage_Special: {
            auto special = blow(0, 0, true);
            special.Source = DamageSourceType::SpecialAttack;
            return special;
        }
        default:
            return std::nullopt;
    }
}

void StrikeWith(SkillEffectBehaviour& behaviour, const Blow& blow)
{
    // Extra hits are for normal attacks alone, and a blow with a source of its own, such as a
    // special attack, stays at one hit.
    const bool isRepeated = behaviour.SkillType == SkillType::NormalATK && !blow.Source;
    behaviour.Apply = [blow, isRepeated, owner = behaviour.Owner](Entity& target, bool) {
        const auto strike = [&](const Status& taker) {
            return DamageCalculator::Instance().CalculateNormalDamage(*owner, taker, blow);
        };
        Hurt(owner, target, strike, isRepeated ? HitCount(*owner) : 1);
    };
}

// A share of the taker's life, or an amount that nothing changes.
void HurtBy(SkillEffectBehaviour& behaviour, float share, const DamageInfo& info)
{
    behaviour.Apply = [share, info, owner = behaviour.Owner](Entity& target, bool) {
        Hurt(owner, target, [&](const Status& taker) {
            auto hit = info;
            // A positive share replaces the prepared damage by that part of the taker's greatest
            // life: 0.25 of 2000 is 500. A share of 0 keeps the amount in info, which is how
            // hurtByAmount uses it.
            if (share > 0) hit.Damage = ToInt32(share * static_cast<float>(taker.GetMaxHP()));
            return hit;
        });
    };
}

// ---- Effects that do something once ----

template<class F> void DoWithParty(SkillEffectBehaviour& behaviour, F act)
{
    behaviour.Apply = [act](Entity& target, bool) {
        if (const auto character = target.Get<ICharacter>()) act(character->GetParty(), character->GetIndex());
    };
}

void AdjustTime(SkillEffectBehaviour& behaviour, const ChangeTimeInfo& info)
{
    behaviour.Apply = [info](Entity& target, bool) {
        if (const auto status = target.Get<Status>()) status->OnAdjustTimeEvent(info);
    };
}

// Handles the effects that are done once and have no Disapply. Unlike the two readers before it,
// it writes Apply straight into the behaviour and returns whether the code was known. On false
// there is no Apply, and CreateBehaviour throws.
bool ReadAction(SkillEffectBehaviour& behaviour, EffectType type, const EffectValues& values)
{
    const DamageInfo fixed{.SourceType = behaviour.Owner->GetDamageSourceType(), .IsActiveKnockBack = true};
    // Rise and Reduse share this function and differ in sign: a rate of 0.2 arrives as 0.2 or as
    // -0.2.
    const auto adjustSkill = [&](float rate) {
        DoWithParty(behaviour, [rate](IParty& party, int index) { party.AdjustActionSkillTime(rate, index); });
    };
    const auto adjustChange = [&](float rate) {
        DoWithParty(behaviour, [rate](IParty& party, int index) { party.AdjustCharacterChangeTime(rate, index); });
    };
    const auto hurtByAmount = [&](TrapType trap, bool isKnockBack) {
        auto info = fixed;
        info.Damage = values.Int(1);
        info.TrapType = trap;
        info.IsActiveKnockBack = isKnockBack;
        HurtBy(behaviour, 0, info);
    };
    const auto hurtByShare = [&](bool isKnockBack) {
        auto info = fixed;
        info.IsActiveKnockBack = isKnockBack;
        HurtBy(behaviour, values.Rate(1), info);
    };

    switch (type) {
        case EffectType::Event_Damage_Percent:
            hurtByShare(true);
            return true;
        case EffectType::Event_Damage_Percent_NoKnockBack:
            hurtByShare(false);
            return true;
        case EffectType::Event_Damage_Fixed:
            hurtByAmount(TrapType::None, true);
            return true;
        case EffectType::Event_Damage_Fixed_NoKnockBack:
            hurtByAmount(TrapType::None, false);
            return true;
        case EffectType::Event_Damage_Trap:
            hurtByAmount(values.Kind<TrapType>(2), true);
            return true;
        case EffectType::Event_BadStatus_ChangeTime:
            AdjustTime(behaviour, {StateType::BadStatus, static_cast<std::int16_t>(values.Int(1)), -values.Rate(2)});
            return true;
        case EffectType::Event_ActionSkillCT_Rise:
            adjustSkill(values.Rate(1));
            return true;
        case EffectType::Event_ActionSkillCT_Reduse:
            adjustSkill(-values.Rate(1));
            return true;
        case EffectType::Event_CharacterChangeCT_Rise:
            adjustChange(values.Rate(1));
            return true;
        case EffectType::Event_CharacterChangeCT_Reduse:
            adjustChange(-values.Rate(1));
            return true;
        case EffectType::Event_WeaknessCount_Reduse:
            behaviour.Apply = [value = values.Rate(1)](Entity& target, bool) {
                if (const auto point = target.GetInChildren<IWeaknessPoint>()) point->ForceAddValue(value);
            };
            return true;
        case EffectType::Event_ForceLaneMove: {
            // 0 is right, and any other number is left.
            const auto direction = values.Int(1) == 0 ? DirectionType::Right : DirectionType::Left;
            DoWithParty(behaviour, [direction](IParty& party, int) {
                SoundPlayer::Instance().PlaySFX("se_stage_gimic_Lane_trap_loop");
                party.ForceLaneMove(direction);
            });
            return true;
        }
        case EffectType::Event_ForceChangeCharacter:
            DoWithParty(behaviour, [](IParty& party, int) { party.ForceChangeCharacter(); });
            return true;
        default:
            return false;
    }
}

}

// The prefix is cut off before parsing: SKL120 gives 120, and so does a plain 120.
std::int32_t SkillEffectFactory::ConvertSkillId(std::string_view text)
{
    std::int32_t id = 0;
    const bool isNamed = text.starts_with("SKL") || text.starts_with("ESK");
    TryParseNumber(isNamed ? text.substr(3) : text, id);
    return id;
}

// Maps the table's code to a type by its place in the list, so the order of the entries matters.
// Code 2 is Boss and 8 is SpecialAttack; 0, negative codes and those from 9 on become None.
DamageSourceType SkillEffectFactory::ConvertDamageType(std::int32_t code)
{
    constexpr DamageSourceType all[] = {
        DamageSourceType::None, DamageSourceType::Zako,    DamageSourceType::Boss,
        DamageSourceType::Trap, DamageSourceType::Enemy,   DamageSourceType::Character,
        DamageSourceType::Dot,  DamageSourceType::Counter, DamageSourceType::SpecialAttack};
    return code > 0 && code < static_cast<int>(std::size(all)) ? all[code] : DamageSourceType::None;
}

namespace {

// Of poison, fire and thorns.
float DamageWhileItLasts(const StateSerializeObject& state)
{
    // A state without an interval is excluded here, which also avoids dividing by zero. A value of
    // 50 for 10 seconds with an interval of 3 comes to 3 full intervals and 150 damage.
    const bool hurts = state.StateType == StateType::BadStatus && state.Interval > 0;
    return hurts ? state.Value * std::floor(state.Time / state.Interval) : 0;
}

}

// Adds up the expected damage of the blows and of the states that hurt at intervals, then divides
// by the defender's greatest life. With 300 against 1200 the result is 0.25, and it can exceed 1.
// Shares, fixed amounts and traps, which ReadAction knows, are not counted, and a state's chance
// doesn't lower its part.
float SkillEffectFactory::ExpectCost(const Models::SkillData& skill, const Status& attacker, const Status& defender)
{
    float damage = 0;
    for (const auto& effect : skill.SkillEffects) {
        const EffectValues values(effect.EffectValues);
        const auto blow = ReadBlow(effect.EffectType, values, attacker);
        if (blow) damage += DamageCalculator::Instance().ExpectDamage(attacker, defender, *blow);
        if (const auto state = ReadState(effect.EffectType, values)) damage += DamageWhileItLasts(state->record);
    }
    return damage / static_cast<float>(std::max(defender.GetMaxHP(), 1));
}

// Builds the behaviour for the effect at index, which must lie within SkillEffects. An unknown
// code throws here, before anything is applied, and SkillEffect then leaves out that effect.
SkillEffectBehaviour SkillEffectFactory::CreateBehaviour(const Models::SkillData& skill, std::size_t index,
                                                         Entity& invoker)
{
    const auto& effect = skill.SkillEffects[index];
    SkillEffectBehaviour behaviour{.Owner = invoker.Get<Status>(),
                                   .SkillID = ConvertSkillId(skill.SkillID),
                                   .SkillType = skill.SkillType,
                                   .TargetType = effect.TargetType};
    // Checked first, because the readers and AddState dereference the owner.
    if (!behaviour.Owner) throw FormatException("its invoker has no status");
    const bool isCharacter = behaviour.Owner->GetParentType() == Status::ParentType::Character;
    const EffectValues values(effect.EffectValues);

    if (const auto state = ReadState(effect.EffectType, values)) {
        // Set before AddState, which copies it into the record; other combatants keep None.
        if (isCharacter) behaviour.ShowIconType = state->icon;
        AddState(behaviour, *state, index);
    } else if (const auto blow = ReadBlow(effect.EffectType, values, *behaviour.Owner)) {
        StrikeWith(behaviour, *blow);
    } else if (!ReadAction(behaviour, effect.EffectType, values)) {
        throw FormatException(Format("there is no effect {0}", Name(effect.EffectType)));
    }
    return behaviour;
}

}
