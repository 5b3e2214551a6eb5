#pragma once

#include <algorithm>

#include "engine/core/fields.h"
#include "engine/core/geometry.h"

namespace engine {

// How an eye looks at the world, told by what it sees. Heights on the screen are those of the design, y down. Anything
// between two eyes is an eye that shows the world well, so blends need no other rule.
struct Eye {
    Vector3 at;           // the point of the world that shows at the feet's height, in the middle
    float horizon = 350;  // of what is infinitely far
    float feet = 925;
    float scale = 88;     // units on the screen for one of the world, at that point
    float distance = 14;  // to that point
    float pitch = 26;     // degrees that it looks down
    Vector2 shift;        // of the whole view; so it looks at something without turning
    float roll = 0;       // degrees, clockwise, of the finished picture
};
Eye LerpUnclamped(const Eye& from, const Eye& to, float share);

// How far things ahead drift aside and sink away, in units for a thousand units² beyond the offset.
struct Bend {
    float across = 0;
    float acrossFrom = 0;
    float down = 0;
    float downFrom = 0;
};

// Where a point of the world shows to an eye, in units of the design. The lens is shifted, not turned: so upright
// things stay upright, and what is farther in the world is farther on the screen.
class View {
public:
    struct Spot {
        Vector2 at;
        float scale = 0;  // units on the screen for one of the world there
        float far = 0;    // from the eye
    };

    View(const Eye& eye, const Bend& bend, float middle);

    Spot operator()(Vector3 point) const
    {
        const float down = std::max(0.0f, point.z - _bend.downFrom);
        const float across = std::max(0.0f, point.z - _bend.acrossFrom);
        point.y -= _bend.down * 0.001f * down * down;
        point.x += _bend.across * 0.001f * across * across;
        point -= _eye;
        const float far = std::max(Nearest, point.z * _cosine - point.y * _sine), scale = _lens / far;
        return {{_middle.x + point.x * scale, _middle.y - (point.y * _cosine + point.z * _sine) * scale}, scale, far};
    }

private:
    static constexpr float Nearest = 0.5f;  // what is nearer, or behind the eye, shows as if it were there

    float _sine, _cosine, _lens;
    Vector3 _eye;
    Vector2 _middle;
    Bend _bend;
};

}
