/*
 * Measures how loud samples are to an ear. Each channel runs through two filters, one after the
 * other, and the squares of what comes out are summed over windows of 0.4 seconds, of which the
 * loudest counts. The filters remember their last two inputs and outputs, so each channel needs
 * its own and must pass in order.
 */
#include "engine/audio/level_meter.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

namespace engine {

double HeardAs::TwoPole::Next(double x)
{
    const double y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
    // The older values move first; the other way round, both places would hold the newest.
    x2 = x1, x1 = x, y2 = y1, y1 = y;
    return y;
}

// The ear hears what is above 1.5 kHz some 4 dB louder, for the head stands in the way of the sound ...
HeardAs::TwoPole HeardAs::Head(int rate)
{
    const double k = std::tan(std::numbers::pi * 1681.97 / rate), q = 0.7072;
    const double high = std::pow(10, 4.0 / 20), band = std::pow(high, 0.4997);
    const double a0 = 1 + k / q + k * k;
    return {(high + band * k / q + k * k) / a0, 2 * (k * k - high) / a0, (high - band * k / q + k * k) / a0,
            2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
}

// ... and hardly what lies below 40 Hz.
HeardAs::TwoPole HeardAs::Depth(int rate)
{
    const double k = std::tan(std::numbers::pi * 38.135 / rate), q = 0.5003;
    const double a0 = 1 + k / q + k * k;
    return {1, -2, 1, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
}

HeardAs::HeardAs(int rate) : _head(Head(rate)), _depth(Depth(rate)) {}

double HeardAs::Next(double sample) { return _depth.Next(_head.Next(sample)); }

Level Measure(std::span<const float> samples, int channels, int rate)
{
    const std::size_t frames = samples.size() / channels;
    const auto window = static_cast<std::size_t>(rate * 0.4);
    std::vector<double> energy(frames + 1);  // of all frames before
    Level level;
    for (int channel = 0; channel < channels; ++channel) {
        HeardAs ear(rate);
        double sum = 0;
        for (std::size_t i = 0; i < frames; ++i) {
            const float x = samples[i * channels + channel];
            level.peak = std::max(level.peak, std::abs(x));
            const double heard = ear.Next(x);
            sum += heard * heard;
            // Adds up over the channels, so that the energy of any stretch is one subtraction.
            energy[i + 1] += sum;
        }
    }
    double most = 0;
    // At 48000 Hz the window is 19200 frames, so the end 20000 takes energy[20000] - energy[800].
    // A shorter sound gets a single pass over all it has, but is still divided by the full window.
    // Silence comes out as -120 dB, for the 1e-12 keeps the logarithm finite.
    for (std::size_t end = std::min(window, frames); end <= frames; ++end) {
        most = std::max(most, energy[end] - energy[end - std::min(end, window)]);
    }
    // One channel reaches both ears.
    level.loudness =
        static_cast<float>(10 * std::log10(most * (channels == 1 ? 2 : 1) / static_cast<double>(window) + 1e-12));
    return level;
}

}
