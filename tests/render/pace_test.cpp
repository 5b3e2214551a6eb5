#include "engine/render/pace.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace engine;

// A screen that shows what it was handed at its next beat, and a game that takes 2 to 7 ms for a frame.
TEST(Pace, GivesEachFrameTheSameNumberOfBeats)
{
    const struct {
        double screen;
        int beats;  // for each frame, when 60 a second are wanted
    } cases[] = {{60, 1}, {59.94, 1}, {75, 1}, {90, 1}, {120, 2}, {144, 2}, {240, 4}};
    for (const auto& one : cases) {
        const double beat = 1 / one.screen;
        long shown = 0;  // the beat at which the last frame appeared
        for (int frame = 0; frame < 1000; ++frame) {
            const double begun = static_cast<double>(shown) * beat;
            const double drawn = begun + 0.002 + 0.005 * (frame * 7 % 10) / 10;
            const double handedOver = std::max(drawn, begun + UntilHandedOver(one.screen, 60));
            const long next = static_cast<long>(std::floor(handedOver / beat + 1e-9)) + 1;
            ASSERT_EQ(next - shown, one.beats) << one.screen << " Hz, frame " << frame;
            shown = next;
        }
    }
}
