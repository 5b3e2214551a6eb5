#pragma once

#include "framework/app/unique_component.h"

namespace Orvane {

// Two thumbs play a run. In menus a second finger counts for nothing, so that nobody presses two buttons at once.
class MultiTouchBlocker : public UniqueComponent<MultiTouchBlocker> {
protected:
    void OnCreate() override;
};

}
