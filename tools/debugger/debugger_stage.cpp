/*
 * Shows the clock switch's state and publishes the game speed whenever one is selected on the
 * slider.
 */
#include "tools/debugger/debugger_stage.h"

namespace Orvane {

FIELDS(DebuggerStage, BASE(DebuggerPanel), TimeCountStopButton, CountButton, OneCountTime, GameSpeedSlider)

void DebuggerStage::OnStart()
{
    Show({TimeCountStopButton});
    GameSpeedSlider->OnValueSelectAsObservable().Subscribe([this](float speed) { _gameSpeed.Set(speed); }).AddTo(this);
}

}
