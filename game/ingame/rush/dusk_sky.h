#pragma once

#include "engine/ui/graphic.h"
#include "framework/names.h"

namespace Orvane {

// Dusk over the upper part of the world, and rays of light that turn slowly in it.
class DuskSky final : public Graphic {
public:
    DuskSky() { _touch = false; }

    void Draw(Painter& painter, const Rect& area) override;

protected:
    void OnEnable() override { _age = 0; }
    void OnUpdate() override;

private:
    float FallTime = 0.5f;
    float Depth = 620;  // how far down it reaches

    float _age = 0;
};

}
