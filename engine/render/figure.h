#pragma once

#include <string>
#include <string_view>

namespace engine {

struct FigureSheet;

// A paper figure of content/figures in the pose that a motion has at a time: "idle", "run", "jump", "win", "damage".
// What is missing is logged once: a plain figure or the first motion stands in. Works without a screen.
class FigurePose {
public:
    FigurePose(std::string_view figure, std::string_view motion, float seconds);

    static bool Has(std::string_view figure, std::string_view motion);
    static float Length(std::string_view figure, std::string_view motion);  // seconds until it repeats or rests

    const FigureSheet& Sheet() const { return *_sheet; }
    const std::string& Motion() const { return _motion; }
    float Seconds() const { return _seconds; }

private:
    const FigureSheet* _sheet;  // kept for the life of the process
    std::string _motion;
    float _seconds;
};

}
