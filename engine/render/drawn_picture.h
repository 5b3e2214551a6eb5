#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/bitmap.h"

namespace engine {

// One thing on a drawn picture. Only what is given is drawn; an asterisk stands for what the pattern's asterisk met.
struct PictureLayer {
    std::string backdrop;  // the strong colour of this figure fills the area
    std::string panel;     // a style of the theme
    std::string picture;
    std::string icon;
    std::string figure;
    std::string motion = "idle";
    std::string text;
    std::string style = "title";  // of the text
    float x = 0, y = 0;           // a figure stands here
    float width = 0, height = 0;  // 0: as large as the picture
};

// A picture that stands in for a painted one, made of figures, icons, panels and texts.
struct DrawnPicture {
    std::string name;  // in the list of patterns: "*_icon.png"
    float width = 128, height = 128;
    float radius = 0;
    std::vector<PictureLayer> layers;

    Bitmap Draw(int pixelsWide, int pixelsHigh) const;
};

// From its own file, NAME.json, or else from the first pattern in patterns.json that fits the address.
std::optional<DrawnPicture> FindDrawnPicture(std::string_view address);

}
