#pragma once

#include "engine/scenery/scenic.h"
#include "framework/names.h"

namespace Orvane {

// Where something will land: its outline is as wide as that from the first moment, and its shadow grows in it. A frog's
// eyes stick out.
class PounceShadow final : public Scenic {
public:
    void Grow(const Vector3& at, float width, float seconds, float redTime);
    void Invite() { _invites = true; }  // what lands there does good: no shadow, a light
    void DrawMark(Scenery& scenery) override;
    void DrawAbove(Scenery& scenery) override;  // its outline: whoever comes down there must not hide it

private:
    void DrawFace(Scenery& scenery, const Vector3& middle) const;
    Vector3 Middle() const;
    Vector3 Edge(float angle) const;  // in degrees, from its middle

    float Eyes = 0.3f;    // by this share of it
    float Least = 0.3f;   // the share of its outline with which it begins
    bool IsKing = false;  // then his face lies in it
    bool _invites = false;
    float _half = 1, _seconds = 1;
    float _red = 1;  // the share after which the ground below is red
    double _since = 0;
};

}
