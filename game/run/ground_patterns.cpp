#include <algorithm>
#include <array>
#include <cmath>

#include "engine/core/numbers.h"
#include "game/run/surface.h"

namespace Orvane {

void Surface::Stroke(Vector2 from, Vector2 to, float width, Color color) const
{
    const Color lit = Lit(color, from.y);
    // The world is bent: a long way needs points between.
    const int steps = std::clamp(static_cast<int>(std::abs(to.y - from.y) / 0.8f), 1, 4);
    std::array<Ink::Point, 5> points;
    for (int i = 0; i <= steps; ++i) {
        const Vector2 at = LerpUnclamped(from, to, static_cast<float>(i) / static_cast<float>(steps));
        points[static_cast<std::size_t>(i)] = PointAt(at.x, at.y, 0, width, lit);
    }
    ink.Line(std::span(points.data(), static_cast<std::size_t>(steps + 1)));
}

namespace {

// Numbers from 0 to 1 that belong to a place on the course, so that each frame finds the same.
struct Scattered {
    float across, along, other;
    bool isOdd;

    Scattered(int tile, int index, int kind)
    {
        std::uint32_t h =
            static_cast<std::uint32_t>(tile * 31 + index) * 2654435761u + static_cast<std::uint32_t>(kind);
        h ^= h >> 15, h *= 2246822519u, h ^= h >> 13;
        across = static_cast<float>(h & 1023) / 1023;
        along = static_cast<float>(h >> 10 & 1023) / 1023;
        other = static_cast<float>(h >> 20 & 255) / 255;
        isOdd = h >> 28 & 1;
    }
};

void Blades(const Surface& surface, int tile, float near, float far)
{
    constexpr float farthest = 24, nearForDetail = 70, below = 1400;
    const auto& stretch = surface.stretch;
    for (int i = 0; i < 5; ++i) {
        const Scattered at(tile, i, 1);
        const float x = Lerp(stretch.left + 0.2f, stretch.right - 0.2f, at.across), s = Lerp(near, far, at.along);
        const auto foot = surface.At(x, s);
        if (surface.Ahead(s) > farthest || foot.at.y > below) continue;
        const float u = foot.scale;
        const Color color = surface.Lit(at.isOdd ? surface.paint.Shoulder : surface.paint.Light, s);
        for (const float lean : {-0.11f, 0.0f, 0.11f}) {
            const Vector2 root = foot.at + Vector2{lean * 0.5f * u, 0};
            const Vector2 tip = foot.at + Vector2{lean * u, (std::abs(lean) * 0.5f - 0.2f) * u};
            if (u > nearForDetail) {
                surface.ink.Line({{root, 0.055f * u, color}, {tip, 0.03f * u, color}});
            } else {
                surface.ink.Area({root - Vector2{0.03f * u, 0}, tip, root + Vector2{0.03f * u, 0}}, color);
            }
        }
    }
}

void SnowDrifts(const Surface& surface, int tile, float near, float far)
{
    constexpr int corners = 12;
    for (int i = 0; i < 4; ++i) {
        const Scattered at(tile, i, 2);
        const float x = Lerp(surface.stretch.left + 0.4f, surface.stretch.right - 0.4f, at.across);
        const float s = Lerp(near + 0.3f, far - 0.3f, at.along), size = 0.7f + 0.6f * at.other;
        for (const bool isLit : {false, true}) {  // the shade lies before it
            std::array<Vector2, corners> round;
            for (int k = 0; k < corners; ++k) {
                const float angle = 360 * DegreesToRadians * static_cast<float>(k) / corners;
                const float ahead = 0.13f * std::sin(angle) + (isLit ? 0.07f : 0);
                round[static_cast<std::size_t>(k)] =
                    surface.At(x + 0.24f * size * std::cos(angle), s + size * ahead).at;
            }
            surface.ink.Area(round, surface.Lit(isLit ? surface.paint.Light : surface.paint.Shoulder, s));
        }
    }
}

void Bricks(const Surface& surface, int tile)
{
    constexpr float row = 0.75f, width = 0.035f;
    const auto& [left, right] = std::pair(surface.stretch.left, surface.stretch.right);
    for (int i = 0; i < 4; ++i) {
        const float s = static_cast<float>(tile) * Surface::TileLength + row * static_cast<float>(i);
        surface.Stroke({left, s}, {right, s}, width, surface.paint.Light);
        for (float x = left + (i % 2 ? row / 2 : row); x < right; x += row) {
            surface.Stroke({x, s}, {x, s + row}, width, surface.paint.Light);
        }
    }
}

void FlagStones(const Surface& surface, int tile)
{
    constexpr float width = 0.05f;
    const float from = static_cast<float>(tile) * Surface::TileLength, to = from + Surface::TileLength;
    const float left = surface.stretch.left, right = surface.stretch.right;
    surface.Stroke({left, from}, {right, from}, width, surface.paint.Light);
    int lane = 0;
    for (float x = left; x < right - 0.1f; x += LaneWidth, ++lane) {
        surface.Stroke({x, from}, {x, to}, width, surface.paint.Light);
        const float middle = (from + to) / 2;
        if ((lane + tile) % 2) {
            surface.Stroke({x, middle}, {x + LaneWidth, middle}, width, surface.paint.Light);
        }
    }
}

void Grain(const Surface& surface, int tile)
{
    for (int i = 0; i < 9; ++i) {
        const Scattered at(tile, i, 3);
        const float x = Lerp(surface.stretch.left + 0.2f, surface.stretch.right - 0.2f, at.across);
        const float s = (static_cast<float>(tile) + 0.5f * at.along) * Surface::TileLength;
        surface.Stroke({x, s}, {x + 0.12f * (at.other - 0.5f), s + 0.7f + 0.7f * at.other}, 0.04f, surface.paint.Light);
    }
}

// Stitches along the hems of its patches.
void Seams(const Surface& surface, int tile)
{
    constexpr float hem = 0.13f, stitch = 0.17f, step = 0.3f, width = 0.035f;
    const float from = static_cast<float>(tile) * Surface::TileLength, to = from + Surface::TileLength;
    const auto& color = surface.paint.Light;
    for (float x = surface.stretch.left; x < surface.stretch.right - 0.1f; x += LaneWidth) {
        const float left = x + hem, right = x + LaneWidth - hem;
        for (float s = from + 0.2f; s < to - stitch; s += step) {
            surface.Stroke({left, s}, {left, s + stitch}, width, color);
            surface.Stroke({right, s}, {right, s + stitch}, width, color);
        }
        for (float across = left + 0.1f; across < right - stitch; across += step) {
            surface.Stroke({across, from + hem}, {across + stitch, from + hem}, width, color);
            surface.Stroke({across, to - hem}, {across + stitch, to - hem}, width, color);
        }
    }
}

}

void PaintPattern(const Surface& surface, int tile, float near, float far)
{
    constexpr float farthest = 28;
    if (surface.Ahead(near) > farthest) return;
    const auto pattern = surface.paint.Pattern;
    if (pattern == GroundPattern::Lawn) return Blades(surface, tile, near, far);
    // The others fill whole fields; what of one lies beyond the ground's end isn't painted.
    if (far - near < Surface::TileLength - 0.01f) return;
    switch (pattern) {
        case GroundPattern::Snow:
            return SnowDrifts(surface, tile, near, far);
        case GroundPattern::Bricks:
            return Bricks(surface, tile);
        case GroundPattern::Flags:
            return FlagStones(surface, tile);
        case GroundPattern::Bark:
            return Grain(surface, tile);
        case GroundPattern::Quilt:
            return Seams(surface, tile);
        default:
            return;
    }
}

}
