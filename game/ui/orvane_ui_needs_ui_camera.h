#pragma once

#include "framework/names.h"
#include "framework/ui/ui_components.h"

namespace Orvane {

// Gives the canvas on its object a camera of its own, unless the scene has set one up for all.
class OrvaneUINeedsUICamera : public Host::UI::UINeedsUICamera {
protected:
    bool IsNeeded() const override;
};

}
