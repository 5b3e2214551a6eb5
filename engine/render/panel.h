#pragma once

#include "engine/render/bitmap.h"
#include "engine/render/painter.h"
#include "engine/render/theme.h"

namespace engine {

// A panel of a style at a size in pixels, with its shadow around it. `scale` is pixels for each unit of the design.
Bitmap DrawPanel(const Style&, Look, int width, int height, float scale);

}
