#pragma once

#include <cstddef>
#include <memory>
#include <span>
#include <vector>

#include "engine/render/canvas.h"

namespace engine {

// What a frame consists of, before it is drawn: whatever lies below an opaque cover of the whole screen is left out.
// Menus lie above each other in full size, and the lower ones cost as much as the one that is seen.
class Strokes {
public:
    void Copy(const PixelRect& clip, std::shared_ptr<const Canvas::Texture>, const Affine& toCanvas, const Coat&);
    void Fill(const PixelRect& clip, const PixelRect&, Color);
    // Corners are brought to the canvas by the map, and grow pale with `alpha`.
    void Triangles(const PixelRect& clip, std::span<const Vertex>, const Affine& toCanvas = {}, float alpha = 1);

    void DrawTo(Canvas&) const;
    void Clear();

    int Width = 0, Height = 0;  // of the canvas

private:
    struct Stroke {
        PixelRect clip;
        std::shared_ptr<const Canvas::Texture> texture;
        Affine map;
        Coat coat;
        PixelRect area;                 // without a texture,
        std::size_t from = 0, end = 0;  // if it isn't made of these corners
    };

    void Add(Stroke stroke, const PixelRect& opaque);

    std::vector<Stroke> _all;
    std::vector<Vertex> _corners;
};

}
