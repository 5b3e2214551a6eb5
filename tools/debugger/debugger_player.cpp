/*
 * Connects the switches to their display and passes each speed selected on the slider to the
 * property that listeners follow.
 */
#include "tools/debugger/debugger_player.h"

#include "engine/input/input.h"

namespace Orvane {

FIELDS(DebuggerPlayer, BASE(DebuggerPanel), InvalidDamageButton, InvalidHitButton, ActionCoolButton, ActionEnableButton,
       ChangeCoolButton, RunSpeedSlider, CriticalSlider)

void DebuggerPlayer::OnStart()
{
    Show({InvalidDamageButton, InvalidHitButton, ActionCoolButton, ActionEnableButton, ChangeCoolButton});
    RunSpeedSlider->OnValueSelectAsObservable().Subscribe([this](float speed) { _runSpeed.Set(speed); }).AddTo(this);
}

// One key between slow and fast, while the fingers are at the game.
void DebuggerPlayer::OnUpdate()
{
    // One minus the value mirrors it around one half: 0 becomes 1, and 1 becomes 0.
    if (engine::Input::Current().IsKeyDown(engine::Key::B)) RunSpeedSlider->SetValue(1 - RunSpeedSlider->Value());
}

}
