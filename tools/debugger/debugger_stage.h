/*
 * Publishes whether the clock counts, the seconds to add and the game speed; DebuggerRun applies
 * such values to the run.
 */
#pragma once

#include "engine/ui/button.h"
#include "tools/debugger/debug_select_slider.h"
#include "tools/debugger/debugger_panel.h"

namespace Orvane {

// The run's clock, and how fast it goes.
class DebuggerStage : public DebuggerPanel {
public:
    Stream<bool> IsEnableTimeCount() const { return IsOff(TimeCountStopButton); }
    Stream<float> TimeCount() const { return CountButton->OnClick().To(OneCountTime); }  // seconds to add
    const Property<float>& OnGameSpeedChangedAsObservable() const { return _gameSpeed; }

protected:
    void OnStart() override;

private:
    Ref<OnOffButton> TimeCountStopButton;
    Ref<engine::Button> CountButton;
    // Sent once for each click: at 30, three clicks send 90 seconds in all.
    float OneCountTime = 30;
    Ref<DebugSelectSlider> GameSpeedSlider;
    // Starts at 1, the speed that Begin leaves alone.
    Property<float> _gameSpeed{1};
};

}
