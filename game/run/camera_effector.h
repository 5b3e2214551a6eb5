#pragma once

#include "engine/rx/flow.h"
#include "framework/app/behaviour.h"

namespace engine {
class ImpulseSource;
class VirtualCamera;
}

namespace Orvane {

// Lets the eye look at something else for a moment while it shakes.
class CameraEffector : public BrindleBehaviour {
public:
    Flow<Unit> Break(Ref<Entity> target, float duration);  // it looks back however the stream ends

private:
    Ref<VirtualCamera> MainCamera;
    Ref<ImpulseSource> ShakeSource;
};

}
