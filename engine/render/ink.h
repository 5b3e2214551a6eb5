#pragma once

#include <initializer_list>
#include <span>
#include <vector>

#include "engine/core/large_memory.h"
#include "engine/render/painter.h"

namespace engine {

// Flat shapes on their way to the canvas, gathered to one list of triangles. Lines fade out at their edges, over a
// pixel, and cover the hard edges of the areas below them.
class Ink {
public:
    struct Point {
        Vector2 at;
        float width;
        engine::Color color;
    };

    void Area(std::span<const Vector2> convex, Color color);
    void Area(std::initializer_list<Vector2> convex, Color color) { Area({convex.begin(), convex.size()}, color); }
    void Line(std::span<const Point> points, bool closed = false);
    void Line(std::initializer_list<Point> points, bool closed = false)
    {
        Line({points.begin(), points.size()}, closed);
    }

    void DrawTo(Painter& painter);  // and begins anew

private:
    void Quad(const Vertex& a, const Vertex& b, const Vertex& c, const Vertex& d);

    std::vector<Vertex, LargeAllocator<Vertex>> _all;
};

}
