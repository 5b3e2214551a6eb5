#include "game/run/camera_effector.h"

#include "engine/core/fields.h"
#include "engine/rx/time.h"
#include "engine/scenery/camera_rig.h"
#include "engine/scenery/impulse.h"

namespace Orvane {

FIELDS(CameraEffector, MainCamera, ShakeSource)

namespace {

struct Glance {
    Ref<VirtualCamera> camera;
    Ref<Entity> before;
    ~Glance()
    {
        if (camera) camera->Follow = before;
    }
};

}

Flow<Unit> CameraEffector::Break(Ref<Entity> target, float duration)
{
    const Glance glance{MainCamera, MainCamera->Follow};
    MainCamera->Follow = target;
    ShakeSource->Fire({0, -0.4f, 0});
    co_await Timer(duration);
}

}
