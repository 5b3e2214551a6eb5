#pragma once

#include <string_view>

#include "engine/render/bitmap.h"

// The letters of the theme's two faces. One file knows the font library.
namespace engine {

// How wide a piece of text runs, in type of size 1.
float TextWidth(std::string_view text, bool bold);

// Draws a piece of text so that it begins at `x` on the baseline. Sizes are in pixels; an outline grows the letters by
// that much on all sides.
void DrawText(std::string_view text, bool bold, float size, int outline, Color, Bitmap& onto, int x, int baseline);

}
