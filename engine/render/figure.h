#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace engine {

// A paper figure of content/figures in the pose that a motion has at a time.
class FigurePose {
public:
    // Motions: "idle", "run", "jump", "win", "damage". One that is not there shows "idle" and is logged once.
    FigurePose(std::string_view figure, std::string_view motion, float seconds);

    static float Length(std::string_view figure, std::string_view motion);  // seconds until it repeats or rests

    struct Drawing;
    const Drawing& Shown() const { return *_drawing; }
    std::string_view Motion() const { return _motion; }
    float Seconds() const { return _seconds; }

private:
    std::shared_ptr<const Drawing> _drawing;
    std::string _motion;
    float _seconds;
};

}
