#pragma once

#include <string>
#include <vector>

#include "engine/core/color.h"
#include "engine/core/fields.h"
#include "engine/core/geometry.h"
#include "framework/names.h"

namespace Orvane {

// What lies behind and beside the course of one place, in one light. It lies in settings/Skies; an environment names it
// as its sky box.
struct Sky {
    // A picture over the sky, in units of the design. What sways is drawn in each frame, all else only once.
    struct Piece {
        std::string Picture;
        Vector2 At;  // its middle
        float Width = 100;
        float Opacity = 1;
        Vector2 Sway;  // how far it goes to both sides
        float Seconds = 8;
        bool Passes = false;   // goes that way once and again, and fades at both ends
        bool InFront = false;  // of all that is far, as leaves that hang in from above
    };
    // What drifts by beside and below the course.
    struct Passing {
        std::string Picture;
        float Share = 0;  // of all places
        float Size = 1;
        float Height = 0;  // above the others
        float Bob = 0;
    };
    // Small things in the air: embers, leaves, fireflies.
    struct Flying {
        std::string Picture;  // none: a flat spark
        engine::Color Color;
        int Count = 0;
        float Size = 0.1f;
        Vector3 Speed;  // units a second
        float Whirl = 0;
        bool Twinkles = false;
    };

    engine::Color Top, Horizon, Below;
    engine::Color Clouds{1, 1, 1, 1};
    engine::Color Light{1, 1, 1, 1};  // on what stands in the distance
    float Rays = 0.55f;
    bool HasBelfry = true;
    std::vector<Piece> Pieces;
    std::vector<Passing> Beside;
    std::vector<Flying> Air;
};

}
