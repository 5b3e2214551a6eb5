/*
 * Carries a state inside the parameter of an action and sets it on each member when that action
 * runs.
 */
#include "game/enemies/ai/change_state_action.h"

#include "game/combat/wire_enum.h"
#include "game/enemies/ai/customizable_behaviour.h"

namespace Orvane {

FIELDS(ChangeStateAction)

namespace {

struct StateChangeParam {
    BehaviourState State = BehaviourState::None;
};
void Write(net::Writer& writer, const StateChangeParam& param) { WriteEnum(writer, param.State); }
void Read(net::Reader& reader, StateChangeParam& param) { ReadEnum(reader, param.State); }

}

ActionParam ChangeStateAction::To(BehaviourState state) { return ActionParam::Of(StateChangeParam{state}); }

void ChangeStateAction::PreAction(const ActionParam& param)
{
    const auto state = param.Read<StateChangeParam>().State;
    // CallEnemyAction has made its own check by now, so this call still goes out and only later
    // ones are refused.
    if (state == BehaviourState::Anger || state == BehaviourState::Stun) Parent().ChangeAcceptableAction(false);
}

Stream<bool> ChangeStateAction::Action(const ActionParam& param)
{
    Parent().ChangeState(param.Read<StateChangeParam>().State);
    return Return(true);
}

// Follows every state, also when the action fails or is ended, so the lock can't outlast it.
void ChangeStateAction::PostAction() { Parent().ChangeAcceptableAction(true); }

}
