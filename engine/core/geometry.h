#pragma once

namespace engine {

struct Vector2 {
    float x = 0;
    float y = 0;

    constexpr bool operator==(const Vector2&) const = default;
};

struct Rect {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;

    constexpr bool operator==(const Rect&) const = default;
};

}
