#pragma once

#include <string>
#include <vector>

#include "engine/render/bitmap.h"
#include "engine/render/text_block.h"

namespace engine {

// What a shaped text consists of. Lengths are units of the design, from the upper left corner of the text's box.
struct TextBlock::Shape {
    struct Piece {  // letters of one kind on one line
        std::string text;
        std::string link;
        Color color;
        float size = 0;
        bool bold = false;
        float x = 0;  // from the line's beginning
        float width = 0;
    };
    struct Line {
        std::vector<Piece> pieces;
        Rect area;
        float baseline = 0;  // from the area's upper edge
        std::string key;     // lines with the same key look the same
    };
    std::vector<Line> lines;
    float outline = 0;
    Vector2 size;
};

// The letters may reach a little beyond the line's area. `scale` is pixels for each unit.
Bitmap DrawLine(const TextBlock::Shape::Line&, float outline, float scale);

}
