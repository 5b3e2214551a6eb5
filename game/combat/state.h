#pragma once

#include <memory>

#include "engine/rx/subject.h"
#include "game/combat/damage_event.h"
#include "game/combat/state_records.h"
#include "game/data/master_types.h"

namespace Orvane {

// The picture by which a skill announces itself.
struct SkillIconInfo {
    enum class IconTypes : std::int32_t { Wing, Fire, Water, Tree, Light, Darkness };
    IconTypes IconType = IconTypes::Wing;
};

// One timed effect on a combatant. Every member makes it from the same record; the state manager keeps it, counts it
// down and asks it for its share of a value.
//
//     NotRequest -> SyncStarted -> SyncCompleted     used up here -> its owner asks all members -> all have heard
class State : public StateSerializeObject {
public:
    enum class RemoveCause : std::uint8_t { Timeout, Erase };
    enum class InvalidatePhaseType : std::uint8_t { NotRequest, SyncStarted, SyncCompleted };

    static std::shared_ptr<State> CreateState(const StateSerializeObject& record);  // none for an unknown kind
    explicit State(const StateSerializeObject& record);

    const Property<float>& RemainingTime() const { return _remainingTime; }  // seconds; it rests if permanent
    const Stream<SkillIconInfo>& OnShowIcon() const { return _onShowIcon; }
    const Stream<RemoveCause>& OnRemove() const { return _onRemove; }  // once
    InvalidatePhaseType InvalidatePhase() const { return _phase; }
    bool IsInvalid() const { return _phase != InvalidatePhaseType::NotRequest; }

    bool Is(Orvane::StateType type, int param) const { return StateType == type && ParamType == param; }
    BadStatusType StatusType() const;  // None for anything but a bad status
    bool IsAddedBySameEffect(const StateSerializeObject& record) const;
    std::int32_t CutinValue() const;

    bool IsVisibleIcon() const;
    std::string GetIconPath() const;
    SkillIconInfo CreateIconInfo() const;

    // ---- What only its manager calls ----

    void Execute(Ref<IDamageApplicable> receiver, bool isRemote);
    void Update(float delta, bool isCounting);  // each frame
    // Its share of a value. All states that are asked for the same value share one flag: after the first that applies,
    // the others go on even if their own chance failed.
    void Apply(float& value, bool& isApplied);
    void ChangeTimeRate(float rate) { _adjustTime += _remainingTime.Value() * rate; }
    void SyncInvalidate();
    void SyncedInvalidate();
    bool ShowIconBeforeSpecialAttack();
    bool ShowIconInRush();
    bool IsOver() const { return _isOver; }  // it has told its end

private:
    void ApplyCore(float& value, bool& isApplied);
    void Consume();
    void TickIfDue();
    void DealDamage() const;
    void ShowIcon() { _onShowIcon.OnNext(CreateIconInfo()); }
    void Remove(RemoveCause cause);

    Ref<IDamageApplicable> _receiver;  // of what it deals over time
    bool _isRemote = false;
    bool _isOver = false;
    InvalidatePhaseType _phase = InvalidatePhaseType::NotRequest;
    float _next;  // what is left at the next tick
    float _adjustTime = 0;
    float _untilIcon = -1;  // negative: none is due
    Property<float> _remainingTime;
    Subject<SkillIconInfo> _onShowIcon;
    Subject<RemoveCause> _onRemove;
};

using StatePtr = std::shared_ptr<State>;

}
