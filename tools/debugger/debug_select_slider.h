#pragma once

#include "engine/ui/label.h"
#include "engine/ui/slider.h"

namespace Orvane {

// Snaps to steps, and means a value between two others.
class DebugSelectSlider : public engine::Slider {
public:
    const engine::Stream<float>& OnValueSelectAsObservable() const
    {
        return _selected;
    }  // what it means, when it changes

protected:
    void ValueChanged() override;

private:
    int StepCount = 10;
    float MaxValue = 1;
    float MinValue = 0;
    engine::Ref<engine::Label> MaxText;
    engine::Ref<engine::Label> MinText;
    engine::Ref<engine::Label> Text;
    std::string BeforeValueString;
    std::string AfterValueString;
    float _nowValue = 0;
    engine::Subject<float> _selected;
};

}
