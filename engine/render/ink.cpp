#include "engine/render/ink.h"

#include <algorithm>

namespace engine {

void Ink::Area(std::span<const Vector2> convex, Color color)
{
    for (std::size_t i = 2; i < convex.size(); ++i) {
        _all.insert(_all.end(), {{convex[0], color}, {convex[i - 1], color}, {convex[i], color}});
    }
}

void Ink::Quad(const Vertex& a, const Vertex& b, const Vertex& c, const Vertex& d)
{
    _all.insert(_all.end(), {a, b, c, a, c, d});
}

// Across each point runs a cut of four corners: the body of the line between two soft rims.
void Ink::Line(std::span<const Point> points, bool closed)
{
    if (points.size() < 2) return;
    struct Cut {
        Vertex softLeft, left, right, softRight;
        bool hasBody;
    };
    const std::size_t last = points.size() - 1;
    const auto cutAt = [&](std::size_t i) {
        const Point& point = points[i];
        const Vector2 in = point.at - points[i > 0 ? i - 1 : closed ? last : 0].at;
        const Vector2 out = points[i < last ? i + 1 : closed ? 0 : last].at - point.at;
        const Vector2 before = in.Normalized(), after = out.Normalized();
        const Vector2 along = (before + after).Normalized(), side{-along.y, along.x};
        // In a corner the cut is longer, so that the line keeps its width; not without bounds, where it turns back.
        const float bend = std::max(0.75f, Dot(along, after == Vector2() ? before : after));
        const float half = std::max(point.width, 1.0f) / 2;
        const Color color = point.color.WithAlpha(point.color.a * std::min(point.width, 1.0f));
        const Vector2 body = side * ((half - 0.5f) / bend), rim = side * ((half + 0.5f) / bend);
        return Cut{{point.at - rim, color.WithAlpha(0)},
                   {point.at - body, color},
                   {point.at + body, color},
                   {point.at + rim, color.WithAlpha(0)},
                   half > 0.75f};
    };
    Cut from = cutAt(0);
    for (std::size_t i = 1; i <= last + closed; ++i) {
        const Cut to = cutAt(i % points.size());
        Quad(from.softLeft, to.softLeft, to.left, from.left);
        if (from.hasBody || to.hasBody) Quad(from.left, to.left, to.right, from.right);
        Quad(from.right, to.right, to.softRight, from.softRight);
        from = to;
    }
}

void Ink::DrawTo(Painter& painter)
{
    painter.Triangles(_all);
    _all.clear();
}

}
