#pragma once

namespace engine {

struct Color {
    float r = 0;
    float g = 0;
    float b = 0;
    float a = 0;

    constexpr bool operator==(const Color&) const = default;
};

}
