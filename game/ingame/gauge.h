#pragma once

#include <string>

#include "engine/rx/subject.h"
#include "engine/ui/graphic.h"
#include "framework/names.h"

namespace Orvane {

// A bar that moves to its value at a steady speed. What was lost lingers behind it, and follows once the bar has
// settled.
class Gauge : public Graphic {
public:
    Gauge() { _touch = false; }

    // It shows current / max, cut to the bar. The speed is a share of the bar in a second. The binding ends with what
    // is returned, or with the gauge.
    Subscription Initialize(const Stream<int>& current, const Stream<int>& max, float updateSpeed, float initialValue);
    Subscription Initialize(const Stream<float>& current, float updateSpeed, float initialValue);  // a share already

    float Value() const { return _value; }
    float LostValue() const { return _lost; }

    void Draw(Painter& painter, const Rect& area) override;

protected:
    void OnUpdate() override;

private:
    Subscription Begin(const Stream<float>& targets, float updateSpeed, float initialValue);

    std::string Fill = "green";  // a colour of the theme
    bool WarnsWhenLow = false;   // yellow below a half, red below a quarter
    bool FlashesWhenFull = false;

    float _updateSpeed = 1;
    float _target = 1;
    float _value = 1;
    float _lost = 1;
};

}
