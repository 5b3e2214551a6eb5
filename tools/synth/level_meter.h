#pragma once

#include <span>

namespace synth {

struct Level {
    float peak = 0;      // 1 is the most that a device can play
    float loudness = 0;  // dB as an ear weighs them, of the loudest 0.4 seconds
};

Level Measure(std::span<const float> samples, int channels, int rate);

}
