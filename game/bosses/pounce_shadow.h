#pragma once

#include "engine/scenery/scenic.h"
#include "framework/names.h"

namespace Orvane {

// Where something will land: its shadow grows there, and is as wide as the lanes that it will strike. A frog's eyes
// stick out.
class PounceShadow final : public Scenic {
public:
    // If it wanders, it seeks its place on the road for so long, and only then begins to grow.
    void Grow(const Vector3& at, float width, float seconds, float redTime, float wander = 0);
    void DrawMark(Scenery& scenery) override;

private:
    float Aside() const;

    float Eyes = 0.3f;   // by this share of it
    float Least = 0.4f;  // the share of its width with which it begins
    float _half = 1, _seconds = 1, _wander = 0;
    float _red = 1;  // the share after which the ground below is red
    double _since = 0;
};

}
