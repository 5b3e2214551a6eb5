#pragma once

#include "engine/core/geometry.h"
#include "framework/app/behaviour.h"

namespace Orvane {

// Keeps its object clear of notches and gesture bars. A backdrop below it still covers the whole screen.
class SafeAreaCanvas : public BrindleBehaviour {
protected:
    void OnCreate() override { OnUpdate(); }
    void OnUpdate() override;

private:
    Ref<Entity> Backdrop;
    Rect _lastSafeArea;
};

}
