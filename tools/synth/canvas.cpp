/*
 * Turns what the notes have sent to the room into echoes and adds these to the left and right
 * sums. Each input sample runs through eight delay lines of different lengths, whose outputs are
 * mixed back into each other.
 */
#include "tools/synth/canvas.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace synth {

namespace {

// Eight echoes that feed each other: dense after a few milliseconds, gone after about a second and a half.
class Reverb {
public:
    explicit Reverb(int rate)
    {
        static constexpr std::array<float, 8> milliseconds = {29.7f, 34.1f, 37.9f, 41.3f, 46.7f, 53.1f, 59.3f, 67.9f};
        for (std::size_t i = 0; i < lines.size(); ++i) {
            lines[i].echo.resize(static_cast<std::size_t>(milliseconds[i] * static_cast<float>(rate) / 1000));
            // Each trip through a line takes its share of a fall to a thousandth in 1.5 seconds:
            // about 0.87 is kept after 29.7 ms, about 0.73 after 67.9 ms.
            lines[i].keep = std::pow(0.001f, milliseconds[i] / 1500);
        }
    }

    std::pair<float, float> Next(float in)
    {
        std::array<float, 8> heard;
        float sum = 0;
        for (std::size_t i = 0; i < lines.size(); ++i) {
            Line& line = lines[i];
            line.dull += 0.45f * (line.echo[line.at] - line.dull);  // walls swallow the heights first
            heard[i] = line.dull * line.keep;
            sum += heard[i];
        }
        for (std::size_t i = 0; i < lines.size(); ++i) {
            Line& line = lines[i];
            // A quarter is 2/8 for eight lines: this mix keeps the energy as it is, so that keep
            // and dull alone make the echoes fade. With a larger share they could grow.
            line.echo[line.at] = in + heard[i] - sum / 4;
            line.at = (line.at + 1) % line.echo.size();
        }
        return {heard[0] - heard[2] + heard[4] - heard[6], heard[1] - heard[3] + heard[5] - heard[7]};
    }

private:
    struct Line {
        std::vector<float> echo;
        std::size_t at = 0;
        float keep = 0;
        float dull = 0;
    };
    std::array<Line, 8> lines;
};

}

void Canvas::AddReverb()
{
    if (std::ranges::all_of(_room, [](float x) { return x == 0; })) return;
    Reverb reverb(_rate);
    if (_ring) {
        // A first pass whose output is dropped fills the lines, so the end's echoes already sound
        // under the beginning.
        for (const float in : _room) reverb.Next(in);
    } else {
        // This lengthens _room with zeros too, so the loop below runs on through the tail.
        Grow(_left.size() + _rate * 3 / 2);
    }
    for (std::size_t i = 0; i < _room.size(); ++i) {
        const auto [left, right] = reverb.Next(_room[i]);
        _left[i] += left;
        _right[i] += right;
    }
}

}
