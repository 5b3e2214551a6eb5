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
    for (const auto& camera : World::Current().FindAll<Camera>(false)) {
        if (camera->IsEnabled() && camera->Self().tag == "MainCamera") return camera;
    }
    return {};
}

// Half of the height that shows at a distance.
float Camera::HalfHeightAt(float distance) const
{
    if (isOrthographic) return orthographicSize;
    return std::tan(fieldOfView / 2 * DegreesToRadians) * distance;
}

Vector3 Camera::WorldToScreen(const Vector3& point) const
{
    if (const auto brain = Get<CameraBrain>()) return brain->ToScreen(point);
    const Vector3 seen = Place().WorldRotation().Inverse() * (point - Place().WorldPosition());
    const Vector2 pixels = Display::Current().Pixels();
    const float scale = pixels.y / 2 / HalfHeightAt(seen.z);
    return {pixels.x / 2 + seen.x * scale, pixels.y / 2 + seen.y * scale, seen.z};
}

}
