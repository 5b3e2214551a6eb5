/*
 * Registers the camera's fields and looks up the main camera in the current world.
 */
#include "engine/ui/camera.h"

#include <cmath>

#include "engine/core/numbers.h"
#include "engine/object/world.h"
#include "engine/rx/time.h"
#include "engine/scenery/camera_rig.h"
#include "engine/ui/display.h"

namespace engine {

FIELDS(Camera, background, clearsToColor, isOrthographic, orthographicSize, fieldOfView, depth, cullingMask)

Ref<Camera> Camera::Main()
{
    // The first enabled match wins; if there is none, the reference is empty.
    for (const auto& camera : World::Current().FindAll<Camera>(false)) {
        if (camera->IsEnabled() && camera->Self().tag == "MainCamera") return camera;
    }
    return {};
}

}
