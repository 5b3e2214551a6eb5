/*
 * Records drawing calls in order and replays them on a canvas. Copy and Fill go through Add, which
 * forgets what was recorded before when the new stroke covers the canvas; triangles are not taken
 * for a cover. Width and Height have to be set before, as a cover is judged by them. DrawTo leaves
 * the record as it is, so it can be repeated until Clear.
 */
#include "engine/render/strokes.h"

#include <cmath>
#include <utility>

namespace engine {

void Strokes::Add(Stroke stroke, const PixelRect& opaque)
{
    // What the clip cuts off doesn't count as covered.
    const PixelRect seen = opaque.Within(stroke.clip);
    if (seen.left <= 0 && seen.top <= 0 && seen.right >= Width && seen.bottom >= Height) {
        Clear();
    }
    _all.push_back(std::move(stroke));
}

void Strokes::Copy(const PixelRect& clip, std::shared_ptr<const Canvas::Texture> texture, const Affine& map,
                   const Coat& coat)
{
    PixelRect opaque;
    // Pale or transformed textures may let something below show through, so they leave the opaque
    // area empty.
    if (texture->isOpaque && coat.tint.a >= 1 && map.OnlyMoves()) {
        const int left = static_cast<int>(std::lround(map.origin.x)), top = static_cast<int>(std::lround(map.origin.y));
        opaque = {left, top, left + texture->width, top + texture->height};
    }
    Add({.clip = clip, .texture = std::move(texture), .map = map, .coat = coat}, opaque);
}

void Strokes::Fill(const PixelRect& clip, const PixelRect& area, Color color)
{
    Add({.clip = clip, .coat = {.tint = color}, .area = area}, color.a >= 1 ? area : PixelRect());
}

void Strokes::Triangles(const PixelRect& clip, std::span<const Vertex> corners, const Affine& map, float alpha)
{
    // DrawTo takes a stroke with neither texture nor corners for a Fill, so an empty one is not
    // recorded.
    if (corners.empty()) return;
    // Corners are kept by index, as the vector may move when it grows.
    const std::size_t from = _corners.size();
    for (const Vertex& corner : corners) {
        _corners.push_back({map(corner.at), corner.color.WithAlpha(corner.color.a * alpha)});
    }
    _all.push_back({.clip = clip, .from = from, .end = _corners.size()});
}

void Strokes::DrawTo(Canvas& canvas) const
{
    for (const Stroke& one : _all) {
        canvas.Clip(one.clip);
        if (one.texture) {
            canvas.Copy(*one.texture, one.map, one.coat);
        } else if (one.end > one.from) {
            canvas.Triangles(std::span(_corners).subspan(one.from, one.end - one.from));
        } else {
            canvas.Fill(one.area, one.coat.tint);
        }
    }
}

void Strokes::Clear()
{
    _all.clear();
    _corners.clear();
}

}
