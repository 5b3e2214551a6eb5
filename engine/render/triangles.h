#pragma once

#include <span>

#include "engine/render/canvas.h"

namespace engine {

// A pixel belongs to the triangle that holds its middle, so that neighbours neither overlap nor gape.
void PaintTriangles(std::span<const Vertex> corners, const PixelRect& clip, Bitmap& frame);

}
