#pragma once

#include "engine/render/bitmap.h"
#include "engine/render/painter.h"
#include "engine/render/theme.h"

namespace engine {

struct PanelPicture {
    Bitmap bitmap;
    int margin = 0;  // how far its shadow reaches beyond the panel on all sides
};

// A panel of a style at a size in pixels, with its shadow. `scale` is pixels for each unit of the design.
PanelPicture DrawPanel(const Style&, Look, int width, int height, float scale);
int PanelMargin(const Style&, float scale);

}
