#pragma once

#include "engine/ui/graphic.h"
#include "framework/names.h"

namespace Orvane {

// The edges of the screen redden when little life is left.
class DamageVignette : public Graphic {
public:
    DamageVignette() { _touch = false; }
    void SetLife(float share);  // 0 to 1

    void Draw(Painter& painter, const Rect& area) override;

private:
    float _depth = 0;  // 0: none, 1: weak, 2: strong
};

}
