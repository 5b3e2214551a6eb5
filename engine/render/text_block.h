#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/color.h"
#include "engine/core/fields.h"
#include "engine/core/geometry.h"

namespace engine {

ENUM(Align, Start, Middle, End)

// How a text is set. The style gives type, size, colour and outline; the rest is the widget's.
struct TextFormat {
    std::string style = "text";
    std::optional<float> size;
    std::optional<Color> color;
    Vector2 box;                  // the space it has; 0 leaves that direction free
    Align across = Align::Start;  // within the box
    Align down = Align::Start;
    bool wrap = true;    // at the width of the box
    float smallest = 0;  // above 0: the type shrinks down to this until the text fits into the box
    bool tags = true;    // <b>, <size=36>, <color=#FF6B57>, <link=NAME> up to </...>

    bool operator==(const TextFormat&) const = default;
};

// A text that has been shaped: measured and broken into lines, once. Copies share it. Works without a screen.
class TextBlock {
public:
    TextBlock() = default;
    TextBlock(std::string_view text, const TextFormat& format);

    Vector2 Size() const;                          // what it covers, within or beyond its box
    std::string_view LinkAt(Vector2 point) const;  // from the upper left corner of the box; empty where there is none

    struct Shape;
    const std::shared_ptr<const Shape>& Shaped() const { return _shape; }

private:
    std::shared_ptr<const Shape> _shape;
};

}
