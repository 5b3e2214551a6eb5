/*
 * Compares what the canvas in memory draws with a slow reckoning of one pixel at a time. For
 * copies, each canvas pixel is traced back through the inverse of the map, mixed from the picture
 * by Between, then tinted, veiled and laid over green. For triangles, a fan of half-clear white
 * covers the whole canvas, and seams would show as darker or lighter pixels.
 */
#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <vector>

#include "engine/render/canvas.h"

// The canvas works on eight pixels or rows at once. Here each pixel is asked alone.
using namespace engine;

namespace {

constexpr int Wide = 45, High = 37;

Bitmap Motley()
{
    Bitmap result(21, 19);
    for (int y = 0; y < result.height; ++y) {
        for (int x = 0; x < result.width; ++x) {
            // Clear, half-clear and opaque pixels lie side by side, so mixing across a change of
            // opacity is tested too.
            const float alpha = x < 4 || y % 7 == 0 ? 0.0f : x % 5 ? 1.0f : 0.5f;
            result.Row(y)[x] = Pixel({x / 20.0f, y / 18.0f, (x * y % 9) / 8.0f, alpha});
        }
    }
    return result;
}

// Blue, green, red and opacity between four pixels; beyond the picture there is nothing.
std::array<float, 4> Between(const Bitmap& from, Vector2 at)
{
    std::array<float, 4> sum{};
    const int left = static_cast<int>(std::floor(at.x)), top = static_cast<int>(std::floor(at.y));
    for (const int y : {top, top + 1}) {
        for (const int x : {left, left + 1}) {
            if (x < 0 || y < 0 || x >= from.width || y >= from.height) continue;
            // The shares fall off with distance and add up to 1: at x = 2.25 pixel 2 gives 0.75
            // and pixel 3 gives 0.25.
            const float share = (1 - std::abs(at.x - x)) * (1 - std::abs(at.y - y));
            for (int i = 0; i < 4; ++i) sum[i] += share * (from.Row(y)[x] >> 8 * i & 255);
        }
    }
    return sum;
}

}

TEST(MemoryCanvas, MixesEachPixelOfTheFourFromWhichItComes)
{
    const struct {
        const char* what;
        Affine map;
    } cases[] = {
        {"larger", {{1.7f, 0}, {0, 1.6f}, {3.3f, 2.4f}}},    {"smaller", {{0.6f, 0}, {0, 0.7f}, {-2.2f, 5.1f}}},
        {"mirrored", {{-1.3f, 0}, {0, 1.1f}, {40, 0.5f}}},   {"upside down", {{1, 0}, {0, -1.2f}, {2, 30}}},
        {"turned", {{0.8f, 0.9f}, {-0.9f, 0.8f}, {20, -3}}}, {"leaning", {{1.4f, 0}, {0.6f, 1.3f}, {-8, 4}}},
    };
    const Bitmap picture = Motley();
    const Coat coat{{0.8f, 1, 0.5f, 0.75f}, {0.2f, 0.4f, 1, 0.25f}};
    for (const auto& [what, map] : cases) {
        const auto canvas = Canvas::InMemory(Wide, High);
        canvas->Begin({0, 1, 0, 1});
        canvas->Copy(*canvas->Upload(picture), map, coat);
        // Negative for the mirrored maps, which gives the inverse below its right signs.
        const float area = map.right.x * map.down.y - map.right.y * map.down.x;
        int wrong = 0;
        for (int i = 0; i < Wide * High; ++i) {
            const Vector2 far = Vector2{i % Wide + 0.5f, i / Wide + 0.5f} - map.origin;
            // Half a pixel is taken off because whole numbers are pixel centres in Between. For
            // "larger", canvas x = 5 gives (5.5 - 3.3) / 1.7 - 0.5 = 0.79, so mostly pixel 1.
            const auto [blue, green, red, alpha] =
                Between(picture, {(far.x * map.down.y - far.y * map.down.x) / area - 0.5f,
                                  (far.y * map.right.x - far.x * map.right.y) / area - 0.5f});
            // The parts already hold their opacity, while the haze has to be weighed with alpha to
            // stay within the picture. 0.25 is the share of the haze, the last 0.75 the opacity of
            // the tint.
            const auto veiled = [&](float part, float tint, float haze) {
                return (part * tint * 0.75f + alpha * haze * 0.25f) * 0.75f;
            };
            const float wanted[] = {veiled(blue, 0.5f, 1), veiled(green, 1, 0.4f) + 255 - alpha * 0.75f,
                                    veiled(red, 0.8f, 0.2f)};
            for (int channel = 0; channel < 3; ++channel) {
                const auto shown = static_cast<float>(canvas->Read().pixels[i] >> 8 * channel & 255);
                wrong += std::abs(shown - wanted[channel]) > 5;
            }
        }
        EXPECT_EQ(wrong, 0) << what;
    }
}

TEST(MemoryCanvas, TrianglesNeitherOverlapNorGape)
{
    const auto canvas = Canvas::InMemory(Wide, High);
    canvas->Begin({0, 0, 0, 1});
    const Color pale{1, 1, 1, 0.5f}, paler{1, 1, 1, 0.49f};  // one is flat, the next runs from corner to corner
    std::vector<Vertex> fan;
    const auto rim = [](int i) { return Vector2{20.3f, 17.8f} + Vector2{std::cos(i * 0.4f), std::sin(i * 0.4f)} * 90; };
    for (int i = 0; i < 16; ++i) {
        // Sixteen steps of 0.4 are 6.4, a little more than a full turn, so the last triangle goes
        // back to the first corner instead of overlapping it.
        const Vector2 next = i < 15 ? rim(i + 1) : rim(0);
        fan.insert(fan.end(), {{{20.3f, 17.8f}, pale}, {rim(i), pale}, {next, i % 2 ? pale : paler}});
    }
    canvas->Triangles(fan);
    // Half of 255 is about 127; a pixel drawn twice would have about 191 and a gap 0.
    for (const std::uint32_t pixel : canvas->Read().pixels) EXPECT_NEAR(static_cast<int>(pixel & 255), 127, 3);
}
