#pragma once

#include <string>

#include "engine/core/fields.h"
#include "engine/core/geometry.h"
#include "framework/names.h"

namespace Brindle::Host {

// A width and a height in pixels.
struct Size {
    float Width = 0;
    float Height = 0;

    float Aspect() const { return Height / Width; }
    std::string ToString(std::string_view format = {}) const;
    operator Vector2() const { return {Width, Height}; }
    bool operator==(const Size&) const = default;
};

// The devices that screens are designed for.
namespace ScreenSettings {

ENUM(Orientation, Portrait = 0, Landscape = 1)
ENUM(Pixels, iPhone, iPhone_3G, iPhone_3GS, w320x480, iPhone_4, iPhone_4s, w640x960, iPhone_5, iPhone_5s, iPhone_5c,
     iPhone_SE, w640x1136, iPhone_6, iPhone_6s, iPhone_7, iPhone_8, iPhone_SE2, w750x1334, iPhone_6_Plus,
     iPhone_6s_Plus, iPhone_7_Plus, iPhone_8_Plus, w1080x1920, iPhone_12_mini, iPhone_13_mini, w1080x2340, iPhone_X,
     iPhone_11_Pro, iPhone_XS, w1125x2436, iPhone_XR, iPhone_11, w828x1792, iPhone_11_Pro_Max, iPhone_X_Max, w1242x2688,
     iPhone_12, iPhone_12_Pro, iPhone_13, iPhone_13_Pro, iPhone_14, w1170x2532, iPhone_14_Pro, w1179x2556,
     iPhone_12_Pro_Max, iPhone_13_Pro_Max, iPhone_14_Plus, w1284x2778, iPhone_14_Pro_Max, w1290x2796, iPad, iPad_2,
     iPad_mini, w768x1024, iPad_3, iPad_4, iPad_Air, iPad_Air_2, iPad_mini_2, iPad_mini_3, iPad_mini_4, iPad_mini_5,
     iPad_Pro_9_7, w1536x2048, iPad_mini_6, w1488x2266, iPad_7, w1620x2160, iPad_Pro_10_5, iPad_Air_3, w1668x2224,
     iPad_Air_4, w1640x2360, iPad_Pro_11, w1668x2388, iPad_Pro_12_9, w2048x2732)

Size GetSizeCore(Pixels pixels);  // upright; an unknown device is the smallest
Size GetSize(Pixels pixels, Orientation orientation);

}

}
