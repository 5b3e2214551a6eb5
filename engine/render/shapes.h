#pragma once

#include <string>
#include <string_view>

#include "engine/core/geometry.h"
#include "engine/render/bitmap.h"

// Drawings as text. What stands within one drawing's <svg> can go into another.
namespace engine {

Vector2 SizeOfShapes(std::string_view svg);  // zero for what is no drawing

// Fills the size whatever its own shape; `part` is what is shown of it, from 0 to 1 in both directions.
Bitmap DrawShapes(std::string_view svg, int width, int height, const Rect& part = {0, 0, 1, 1});

// From a file such as "pictures/card/fire.svg". One that is missing is logged once and leaves a gap.
std::string ReadShapes(std::string_view file);

// Drawings may show figures and other drawings of content/pictures, so that each is drawn only once:
//     <use href="figures/CHR1008001" motion="win" at="0.4" transform="translate(128 300) scale(1.5)"/>
//     <use href="figures/CHR1008001" joints="behind head"/>
//     <use href="pictures/card/fire.svg"/>
std::string WithUsed(std::string svg);

}
