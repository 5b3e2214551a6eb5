#pragma once

#include "engine/animation/tween.h"
#include "engine/ui/canvas_group.h"
#include "framework/names.h"

namespace Orvane {

// Makes a group blink as long as it is switched on.
class ObjectBlinker : public Component {
public:
    Ref<CanvasGroup> Canvas;  // the one on its own object, if nobody says otherwise
    float StartAlpha = 1;     // at rest
    float EndAlpha = 0;
    float BlinkAnimationTime = 1;  // there, and the same back
    float BlinkIntervalTime = 0.5f;

private:
    void OnEnable() override;
    void OnDisable() override;

    Ptr<Tween> _sequence;
};

}
