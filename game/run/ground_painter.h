#pragma once

#include "engine/render/ink.h"
#include "engine/scenery/light.h"
#include "engine/scenery/view.h"
#include "game/run/ground.h"

namespace Orvane {

// Paints a stretch of ground with flat shapes, as far as it lies between two depths: a chequered way with something
// that hangs over at its edges, or a bridge of planks.
void PaintGround(Ink& ink, const View& view, const Light& light, const Stretch& stretch, float travelled, float from,
                 float to);

}
