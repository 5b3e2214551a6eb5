#pragma once

#include "engine/ui/label.h"
#include "engine/ui/toggle.h"
#include "framework/app/behaviour.h"

namespace Orvane {

// A switch that says "ON" or "OFF", and shows it in a colour of its panel.
class OnOffButton : public BrindleBehaviour {
public:
    Stream<bool> Values() const { return Toggle->Values(); }  // its state first
    bool IsOn() const { return Toggle->IsOn(); }
    void Show(bool isOn, const Color& color);

private:
    Ref<engine::Toggle> Toggle;
    Ref<engine::Label> Text;
};

}
