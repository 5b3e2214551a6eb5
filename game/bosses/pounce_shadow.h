#pragma once

#include "engine/scenery/scenic.h"
#include "framework/names.h"

namespace Orvane {

// Where something will land: its outline is as wide as that from the first moment, and its shadow grows in it. A frog's
// eyes stick out.
class PounceShadow final : public Scenic {
public:
    // If it wanders, it seeks its place on the road for so long, and only then begins to grow.
    void Grow(const Vector3& at, float width, float seconds, float redTime, float wander = 0);
    void DrawMark(Scenery& scenery) override;

private:
    float Aside() const;

    float Eyes = 0.3f;   // by this share of it
    float Least = 0.3f;  // the share of its outline with which it begins
    float _half = 1, _seconds = 1, _wander = 0;
    float _red = 1;  // the share after which the ground below is red
    double _since = 0;
};

}
