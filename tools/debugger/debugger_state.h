/*
 * Lets a tester put together a state and publishes it on one of three streams, depending on the
 * chosen target. It applies nothing itself; whoever subscribes adds the state to the characters
 * concerned.
 */
#pragma once

#include "engine/ui/button.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/input_field.h"
#include "game/combat/state_records.h"
#include "tools/debugger/debug_select_slider.h"
#include "tools/debugger/debugger_panel.h"

namespace Orvane {

// Makes any timed state, for the players, the ordinary enemies or the boss.
class DebuggerState : public DebuggerPanel {
public:
    // The values match the indices of _stateEvent and the order of the target labels, so all three
    // must change together.
    enum class TargetType { Players, Enemys, Boss };

    // Sends one record for each click on apply while players are the target.
    const Stream<StateSerializeObject>& PlayerState() const { return _stateEvent[0]; }
    const Stream<StateSerializeObject>& EnemysState() const { return _stateEvent[1]; }
    const Stream<StateSerializeObject>& BossState() const { return _stateEvent[2]; }

protected:
    void OnStart() override;

private:
    void SwitchStateType(int type);
    void Apply();

    Ref<engine::Dropdown> TargetTypeDropDown, StateTypeDropDown, ParamTypeDropDown, RangeTypeDropDown;
    Ref<engine::InputField> TimeInput, IntervalInput, ValueInput;
    Ref<DebugSelectSlider> SuccessRateInput;
    Ref<engine::Button> ApplyButton;
    Subject<StateSerializeObject> _stateEvent[3];  // by the target
};

}
