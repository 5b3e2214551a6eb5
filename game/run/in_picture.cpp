#include "game/run/in_picture.h"

#include <algorithm>

#include "engine/scenery/camera_rig.h"
#include "engine/ui/display.h"

namespace Orvane {

Vector3 InPicture(const Vector3& at, float half)
{
    const auto eye = CameraBrain::Main();
    if (!eye) return at;
    const float middle = Display::Current().Pixels().x / 2, from = eye->ToScreen(at).x - middle;
    const float perUnit = eye->ToScreen(at + Vector3{1, 0, 0}).x - middle - from;
    if (perUnit <= 0) return at;
    const float most = std::max(middle - half * perUnit, 0.0f);
    return at + Vector3{(std::clamp(from, -most, most) - from) / perUnit, 0, 0};
}

}
