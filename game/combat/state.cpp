/*
 * Runs one timed effect on a combatant: its countdown, the damage it deals at intervals, its share
 * of a value, its end and its icon. Execute hands over the receiver and comes before the first
 * Update, which counts down, ticks and reports the timeout. Values come in through Apply:
 * ApplyCore changes them, then icon and use limit follow. A used-up state merely changes its
 * phase; its end comes with SyncedInvalidate or the timeout, both through Remove.
 */
#include "game/combat/state.h"

#include <algorithm>
#include <cmath>

#include "engine/core/numbers.h"
#include "engine/core/text.h"
#include "game/combat/lottery.h"

namespace Orvane {

namespace {

constexpr float SpecialAttackIconDelay = 3;
constexpr float TickTolerance = 0.0001f;  // sums of intervals don't quite meet the time that they fill

// Kinds whose SuccessRate is drawn at each use in ApplyCore. Other kinds apply without a draw, so
// a new kind with a chance has to be listed here.
bool DrawsLots(StateType type)
{
    switch (type) {
        case StateType::DamageUp:
        case StateType::DamageCut:
        case StateType::AdditionalAttack:
        case StateType::LiftArmor:
        case StateType::AntiBadStatus:
        case StateType::AntiKnockBack:
        case StateType::AntiTrap:
        case StateType::ShieldBreak:
        case StateType::AntiAttributeAttack:
        case StateType::RushDamageUp:
            return true;
        default:
            return false;
    }
}

using IconTypes = SkillIconInfo::IconTypes;

IconTypes IconOf(ParamType param)
{
    switch (param) {
        case ParamType::FireAttributeResist:
        case ParamType::FireAttributePenetration:
            return IconTypes::Fire;
        case ParamType::WaterAttributeResist:
        case ParamType::WaterAttributePenetration:
            return IconTypes::Water;
        case ParamType::TreeAttributeResist:
        case ParamType::TreeAttributePenetration:
            return IconTypes::Tree;
        case ParamType::LightAttributeResist:
        case ParamType::LightAttributePenetration:
            return IconTypes::Light;
        case ParamType::DarknessAttributeResist:
        case ParamType::DarknessAttributePenetration:
            return IconTypes::Darkness;
        default:
            return IconTypes::Wing;
    }
}

IconTypes IconOf(Models::Attributes attribute)
{
    switch (attribute) {
        case Models::Attributes::Fire:
            return IconTypes::Fire;
        case Models::Attributes::Water:
            return IconTypes::Water;
        case Models::Attributes::Tree:
            return IconTypes::Tree;
        case Models::Attributes::Light:
            return IconTypes::Light;
        case Models::Attributes::Darkness:
            return IconTypes::Darkness;
        default:
            return IconTypes::Wing;
    }
}

}

StatePtr State::CreateState(const StateSerializeObject& record)
{
    const auto* kind = NamesOf(Tag<Orvane::StateType>{}).Find(static_cast<std::int32_t>(record.StateType));
    return kind && record.StateType != StateType::None ? std::make_shared<State>(record) : nullptr;
}

// The first tick is due one Interval after the start: Time 10 and Interval 3 put _next at 7. With
// Interval 0 it equals the full time, so Execute ticks at once.
State::State(const StateSerializeObject& record)
    : StateSerializeObject(record), _next(record.Time - record.Interval), _remainingTime(record.Time)
{
    IsPermanent = IsPermanent || Time <= 0;
}

// ---- Its time ----

void State::Execute(Ref<IDamageApplicable> receiver, bool isRemote)
{
    _receiver = receiver;
    _isRemote = isRemote;
    TickIfDue();
    if (ShowIconType == ShowIconType::Added) _untilIcon = 0;
}

void State::Update(float delta, bool isCounting)
{
    // Ahead of the early return, so that a waiting icon still appears while time rests or when the
    // state is permanent.
    if (_untilIcon >= 0 && (_untilIcon -= delta) <= 0) {
        _untilIcon = -1;
        ShowIcon();
    }
    if (IsPermanent || !isCounting || _isOver) return;

    const float before = _remainingTime.Value();
    const float adjust = std::exchange(_adjustTime, 0.0f);
    // What ChangeTimeRate has collected shifts the end and the next tick alike, so the rhythm
    // stays. With 8 left, the next tick at 6 and 4 added, these become 12 and 10: still 2 seconds
    // to the tick.
    _next += adjust;
    _remainingTime.Set(std::max(before - delta + adjust, 0.0f));
    // The tick goes before the timeout, so one that is due at 0 still deals its damage.
    if (_remainingTime.Value() != before) TickIfDue();
    if (_remainingTime.Value() <= 0) Remove(RemoveCause::Timeout);
}

void State::TickIfDue()
{
    // Time 10 and Interval 2 give ticks at 8, 6, 4, 2 and 0. The last one needs the tolerance:
    // rounding may leave _next just below 0, while the remaining time stops at 0 and the state
    // ends in that same Update. One call deals one tick at most, however long the frame was.
    if (_remainingTime.Value() > _next + TickTolerance) return;
    _next -= Interval;
    DealDamage();
}

// Whoever owns the combatant deals it; the others hear of it from there.
void State::DealDamage() const
{
    const auto type = StatusType();
    const bool hurts = type == BadStatusType::Poison || type == BadStatusType::Burn || type == BadStatusType::Thorn;
    if (!hurts || _isRemote || !_receiver) return;
    _receiver->ApplyDamage({.Infos = {{.Damage = ToInt32(Value), .SourceType = DamageSourceType::Dot}}});
}

// ---- Its share of a value ----

void State::Apply(float& value, bool& isApplied)
{
    // isApplied may already be true from an earlier state of the same fold; then this one shows
    // its icon and loses a use even if its own draw failed.
    ApplyCore(value, isApplied);
    if (!isApplied) return;
    if (ShowIconType == ShowIconType::Applied) ShowIcon();
    Consume();
}

void State::ApplyCore(float& value, bool& isApplied)
{
    if (DrawsLots(StateType) && !PassesLottery(SuccessRate)) return;
    switch (StateType) {
        case StateType::Buff:
        case StateType::Debuff:
        case StateType::RushBuff:
        case StateType::DamageUp:
        case StateType::DamageCut:
        case StateType::AdditionalAttack:
        case StateType::Reflection:
        case StateType::ShieldBreak:
            value += Value;
            break;
        case StateType::SimpleDamageUp:
        case StateType::RushDamageUp:
            value += value * Value;
            break;
        case StateType::FallDamageCut:
            value = std::max(value - value * Value, 0.0f);
            break;
        case StateType::Shield: {
            // The shield takes what it can and passes on the rest: damage 100 against 30 leaves 70
            // and an empty shield, damage 20 leaves 0 and a shield of 10.
            const float damage = value;
            value = std::max(damage - Value, 0.0f);
            Value = std::max(Value - damage, 0.0f);
            if (Value <= 0) SyncInvalidate();
            break;
        }
        case StateType::AntiAttributeAttack:
            if (Value <= 0) return;
            --Value;
            break;
        case StateType::GuardSpecialAttack:  // one guard is enough for one attack
            if (isApplied || Value <= 0) return;
            --Value;
            break;
        default:
            break;  // that it is there is all
    }
    isApplied = true;
}

void State::Consume()
{
    // The order matters: the other way round, a state with two uses would drop to One and be used
    // up in the same call.
    if (LimitType == LimitType::One) SyncInvalidate();
    if (LimitType == LimitType::Two) LimitType = LimitType::One;
}

// ---- Its end ----

void State::SyncInvalidate()
{
    if (_phase == InvalidatePhaseType::NotRequest) _phase = InvalidatePhaseType::SyncStarted;
}

void State::SyncedInvalidate()
{
    // The phase is set first, so that whoever hears OnRemove already finds the state invalid. Any
    // earlier phase will do, as the erasure may have been asked for elsewhere.
    _phase = InvalidatePhaseType::SyncCompleted;
    Remove(RemoveCause::Erase);
}

void State::Remove(RemoveCause cause)
{
    // The first cause wins: a state that timed out reports nothing more when an erasure follows.
    if (!std::exchange(_isOver, true)) _onRemove.OnNext(cause);
}

// ---- What it is ----

BadStatusType State::StatusType() const
{
    return StateType == StateType::BadStatus ? static_cast<BadStatusType>(ParamType) : BadStatusType::None;
}

bool State::IsAddedBySameEffect(const StateSerializeObject& record) const
{
    return GetSkillIDWithoutLevel(SkillID) == GetSkillIDWithoutLevel(record.SkillID) &&
           EffectIndex == record.EffectIndex;
}

std::int32_t State::CutinValue() const { return ToInt32(std::trunc(static_cast<double>(Value)) - 1); }

// ---- Its icon ----

bool State::ShowIconBeforeSpecialAttack()
{
    const bool isUsedUp = StateType == StateType::GuardSpecialAttack && Value <= 0;
    if (isUsedUp || ShowIconType != ShowIconType::BeforeSpecialAttack) return false;
    _untilIcon = SpecialAttackIconDelay;
    return true;
}

bool State::ShowIconInRush()
{
    if (ShowIconType != ShowIconType::StartRush) return false;
    ShowIcon();
    return true;
}

bool State::IsVisibleIcon() const { return StatusType() != BadStatusType::WaterFlow; }

std::string State::GetIconPath() const
{
    const auto path = [](std::string_view kind, const std::string& name) {
        return Format("Graphics/StateIcon/StateIcon_{0}{1}", kind, name);
    };
    switch (StateType) {
        case StateType::Buff:
            return path("Buff_", Name(static_cast<Orvane::ParamType>(ParamType)));
        case StateType::Debuff:
            return path("Debuff_", Name(static_cast<Orvane::ParamType>(ParamType)));
        case StateType::BadStatus:
            return path("", Name(StatusType()));
        default:
            return path("", Name(StateType));
    }
}

SkillIconInfo State::CreateIconInfo() const
{
    // ParamType is a bare number, and StateType decides what it stands for: a parameter for Buff
    // and Debuff, an attribute for the three kinds below them. The cast picks the matching IconOf.
    switch (StateType) {
        case StateType::Buff:
        case StateType::Debuff:
            return {IconOf(static_cast<Orvane::ParamType>(ParamType))};
        case StateType::DamageUp:
        case StateType::DamageCut:
        case StateType::AntiAttributeAttack:
            return {IconOf(static_cast<Models::Attributes>(ParamType))};
        default:
            return {};
    }
}

}
