#pragma once

#include <array>
#include <span>

namespace engine {

// One channel as an ear weighs it: the head lifts what is high, and what is very low is hardly heard.
class HeardAs {
public:
    explicit HeardAs(int rate);
    double Next(double sample);

private:
    struct TwoPole {
        double b0, b1, b2, a1, a2;
        double x1 = 0, x2 = 0, y1 = 0, y2 = 0;

        double Next(double x);
    };
    static TwoPole Head(int rate);
    static TwoPole Depth(int rate);

    TwoPole _head, _depth;
};

struct Level {
    float peak = 0;      // 1 is the most that a device can play
    float loudness = 0;  // dB as an ear weighs them, of the loudest 0.4 seconds
};

Level Measure(std::span<const float> samples, int channels, int rate);

}
