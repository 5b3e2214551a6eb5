#pragma once

#include <string>
#include <string_view>

#include "engine/core/geometry.h"

namespace engine {

struct FigureSheet;

// What sits loose on a figure: one joint, moved besides what its motion says.
struct FigureSlip {
    std::string joint;
    float turn = 0;  // degrees, clockwise
    float x = 0, y = 0;
    float wide = 1;  // -1 turns it over to the other side
};

// A paper figure of content/figures in the pose that a motion has at a time: "idle", "run", "jump", "win", "damage".
// "CHR1008001:back" is the same figure on another rig, which shows it from behind.
// What is missing is logged once: a plain figure or the first motion stands in. Works without a screen.
class FigurePose {
public:
    FigurePose(std::string_view figure, std::string_view motion, float seconds, FigureSlip slip = {});

    static bool Has(std::string_view figure, std::string_view motion);
    static bool Loops(std::string_view figure, std::string_view motion);
    static float Length(std::string_view figure, std::string_view motion);  // seconds until it repeats or rests

    const FigureSheet& Sheet() const { return *_sheet; }
    const std::string& Motion() const { return _motion; }
    float Seconds() const { return _seconds; }
    const FigureSlip& Slip() const { return _slip; }
    Vector2 PlaceOf(std::string_view joint) const;  // right and up from its feet, in heights of the figure

private:
    const FigureSheet* _sheet;  // kept for the life of the process
    std::string _motion;
    float _seconds;
    FigureSlip _slip;
};

// The same figure on another rig: "back" shows it from behind. An empty skin is its own.
std::string WithSkin(std::string_view figure, std::string_view skin);

}
