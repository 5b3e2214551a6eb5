#pragma once

#include "engine/scenery/scenic.h"
#include "framework/names.h"

namespace Orvane {

// A rope that somebody turns for whoever skips before him. It comes down ahead of the feet, and after each turn it is
// below them.
class SkippingRope final : public Scenic {
public:
    void Draw(Scenery& scenery) override;
    float UntilFeet() const { return FeetTime - _age; }  // seconds; below 0 it has been there

private:
    void OnShow() override { _age = 0; }
    void OnUpdate() override;

    float FeetTime = 1.5f;
    float TurnTime = 2;             // for all of a turn
    float Reach = 3.6f;             // ahead of the feet,
    float Height = 6.4f;            // and over them
    float Width = 4.3f;             // half of it, where it turns
    Vector3 Hands{2.2f, 3, -0.6f};  // which hold its ends, from who turns it
    engine::Color Color{0.9f, 0.48f, 1, 1};
    float _age = 0;
    Vector3 _middle;
};

}
