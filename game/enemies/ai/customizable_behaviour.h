#pragma once

#include <deque>
#include <map>

#include "game/enemies/ai/action_param.h"
#include "game/enemies/ai/behaviour_state.h"
#include "game/enemies/ai/behaviour_tree_builder.h"
#include "game/enemies/ai/common_behaviour.h"

namespace Orvane {

class EnemyAction;
class EnemySkillAction;
class MotionControllerBase;

// An enemy that thinks. It is in one state at a time, each with a tree that says what it does next. Its owner executes
// the tree; what the tree decides are actions, and these run on all members:
//
//     tree -> CallEnemyAction -> the room -> CallEnemyActionCore everywhere, in one order -> EnemyAction::Action
//
// A call of a higher priority ends the actions that were called before it with a lower one. To a device that stood
// still all that it has missed comes at once; there it happens one after the other.
class CustomizableBehaviour : public CommonBehaviour {
public:
    using State = BehaviourState;

    void Initialize(Orvane::EnemyController& controller) override;
    void Step() override;
    void OnDead() override;
    Ref<MotionControllerBase> MotionController() const;

    // ---- States

    const Property<State>& CurrentState() const { return _currentState; }
    void ChangeState(State state);  // called on every member, by a ChangeStateAction once it has begun
    bool IsInterruptableState() const;

    // ---- Actions

    // By its owner alone. Gives what the action gives here; nothing if it is refused, fails or is ended.
    Stream<bool> CallEnemyAction(std::uint8_t priority, EnemyAction& action, const ActionParam& param);
    void CallEnemyActionCore(std::uint8_t index, std::uint8_t priority, std::int32_t order, const ActionParam& param);
    bool IsAcceptableAction() const { return _isAcceptableAction; }
    void ChangeAcceptableAction(bool isAcceptable) { _isAcceptableAction = isAcceptable; }
    bool IsBusy() const;  // with an action that goes on
    // Its mind is elsewhere: it ends what it has begun, and begins nothing until it is back. Only shock and rage go on.
    void Distract(bool isDistracted) { _isDistracted = isDistracted; }
    bool IsDistracted() const { return _isDistracted; }
    virtual void OnActionEnded() {}                                               // on each member, however it ended
    Ref<EnemySkillAction> GetSkillAction(const std::string& templateName) const;  // or none

    // ---- Attributes

    Models::Attributes GetAttribute() const override { return _currentAttribute.Value(); }
    const Property<Models::Attributes>& CurrentAttribute() const { return _currentAttribute; }
    virtual void ChangeAttribute(Models::Attributes attribute) { _currentAttribute.Set(attribute); }
    Models::Attributes ChangeNextAttribute();  // goes on in the boss's round and tells which; it doesn't change yet

    // ---- What bosses have

    virtual Ref<Entity> GetWeaknessPoint(int) const { return {}; }
    virtual void OnReachedFront() {}  // the staging of its new attribute begins

    // ---- Its way, while an action leads it. None: its own again. What the function holds ends when it is replaced

    void OverrideUpdaterX(Function<float()> speed) { _overrideUpdaterX = std::move(speed); }
    void OverrideUpdaterY(Function<float()> speed) { _overrideUpdaterY = std::move(speed); }
    void OverrideUpdaterZ(Function<float()> speed) { _overrideUpdaterZ = std::move(speed); }
    void OverrideLaneMovementUpdater(Function<void()> update) { _overrideUpdatable = std::move(update); }
    void OverridePointer(Function<Vector3()> target) { _overridePointer = std::move(target); }
    float GetSpeedX() const override { return _overrideUpdaterX ? _overrideUpdaterX() : CommonBehaviour::GetSpeedX(); }
    float GetSpeedY() const override { return _overrideUpdaterY ? _overrideUpdaterY() : CommonBehaviour::GetSpeedY(); }
    float GetTraverseSpeed() const override
    {
        return _overrideUpdaterZ ? _overrideUpdaterZ() : CommonBehaviour::GetTraverseSpeed();
    }
    Vector3 GetCurrentCoord() const override
    {
        return _overridePointer ? _overridePointer() : CommonBehaviour::GetCurrentCoord();
    }

protected:
    // What it does in a state. Without a tree it goes on with what it did.
    void SetBehaviour(State state, const BehaviourTreeBuilder& tree) { _behaviours[state] = tree.Build(); }
    void UpdatePosition() override { _overrideUpdatable ? _overrideUpdatable() : CommonBehaviour::UpdatePosition(); }
    void OnNetplayStream(net::NetplayStream&) override {}  // its actions move all copies alike

private:
    struct ActionSubscription {
        std::uint8_t Priority;
        Subscription Running;
    };
    struct Missed {
        std::uint8_t Index, Priority;
        ActionParam Param;
    };
    void CatchUp();
    void Interrupt(std::uint8_t priority);
    void Start(const Ref<EnemyAction>& action, const ActionParam& param, std::uint8_t priority,
               const std::shared_ptr<ResultSubject<bool>>& result);

    std::vector<Ref<EnemyAction>> _actions;  // the same in the same order on all members
    Property<State> _currentState{State::None};
    std::map<State, BehaviourNodePtr> _behaviours;
    AbstractBehaviourNode* _currentBehaviour = nullptr;

    bool _isAcceptableAction = true;
    bool _isDistracted = false;
    std::int32_t _actionCounter = 0;
    std::map<std::int32_t, std::shared_ptr<ResultSubject<bool>>> _awaited;  // calls of this member, until they are back
    std::vector<ActionSubscription> _actionSubscriptions;                   // in the order of the calls

    std::deque<Missed> _missed;
    float _sinceCall = 1;

    int _currentAttributeIndex = -1;
    Property<Models::Attributes> _currentAttribute{Models::Attributes::Nothing};

    Function<float()> _overrideUpdaterX, _overrideUpdaterY, _overrideUpdaterZ;
    Function<void()> _overrideUpdatable;
    Function<Vector3()> _overridePointer;
};

}
