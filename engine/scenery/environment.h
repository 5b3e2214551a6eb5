#pragma once

#include <string>

#include "engine/core/color.h"
#include "engine/object/component.h"
#include "engine/scenery/light.h"
#include "engine/scenery/view.h"

namespace engine {

// The air of the scene that one sees. Whoever changes it may read it before, and put it back.
struct Environment {
    static Environment& Current();

    std::string Sky;                 // a name that whoever draws the sky knows
    Color AmbientColor{1, 1, 1, 1};  // on clouds
    Color FogColor{1, 1, 1, 1};
    float FogDensity = 0;

    struct Shade {
        Color Sun{1, 1, 1, 1}, Fog{1, 1, 1, 1}, Clouds{1, 1, 1, 1};
    };
    Shade Veil;  // which a great moment lays over all of it, and takes away again
};

// The sun of a scene.
class DirectionalLight final : public Component {
public:
    engine::Color Color{1, 1, 1, 1};
};

// Bends the world, so that what is far ahead climbs, sinks or swings aside.
class WorldBendController final : public Component {
public:
    float HorizontalSize = 0;  // units for a thousand units² beyond the offset
    float HorizontalOffset = 0;
    float VerticalSize = 0;
    float VerticalOffset = 0;
};

// All of this but the veil, as drawing needs it.
struct Air {
    engine::Light Light;
    engine::Bend Bend;

    static Air OfScene();
    engine::Light Under(const Environment::Shade& veil) const
    {
        return {Light.color * veil.Sun, Light.fog * veil.Fog, Light.density, Light.clouds * veil.Clouds};
    }
};
Air Lerp(const Air& from, const Air& to, float share);

}
