#pragma once

#include "engine/core/color.h"
#include "engine/core/geometry.h"
#include "engine/object/component.h"

namespace engine {

// An eye on the scene. How it projects is said here; what it shows is drawn by whoever draws a scene.
class Camera final : public Component {
public:
    engine::Color background{0.19140625f, 0.30078125f, 0.47265625f, 1};
    bool clearsToColor = true;
    bool isOrthographic = false;
    float orthographicSize = 5;  // half of the height that it shows
    float fieldOfView = 60;      // degrees, from top to bottom
    float depth = 0;             // higher ones draw later
    std::uint32_t cullingMask = ~0u;

    static Ref<Camera> Main();  // the active one tagged "MainCamera"
};

}
