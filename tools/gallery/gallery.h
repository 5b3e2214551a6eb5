#pragma once

#include <string>

namespace engine {

// Draws all styles, icons, figures and motions of the theme onto one sheet, so that a change can be seen at a glance.
void DrawGallery(const std::string& pngPath);

}
