#pragma once

#include <algorithm>
#include <cmath>
#include <memory>
#include <span>
#include <string>
#include <utility>

#include "engine/render/bitmap.h"
#include "engine/render/painter.h"

namespace engine {

// Where a point of a drawing ends up: moved, turned and scaled.
struct Affine {
    Vector2 right{1, 0};  // where a step to the right leads
    Vector2 down{0, 1};
    Vector2 origin;

    Vector2 operator()(Vector2 p) const
    {
        return {origin.x + right.x * p.x + down.x * p.y, origin.y + right.y * p.x + down.y * p.y};
    }
    Affine Moved(Vector2 by) const { return {right, down, (*this)(by)}; }
    Affine Scaled(Vector2 by) const
    {
        return {{right.x * by.x, right.y * by.x}, {down.x * by.y, down.y * by.y}, origin};
    }
    // First `inner`, then this.
    Affine operator()(const Affine& inner) const
    {
        const auto turned = [&](Vector2 step) { return right * step.x + down * step.y; };
        return {turned(inner.right), turned(inner.down), (*this)(inner.origin)};
    }

    bool IsUpright() const { return right.y == 0 && down.x == 0 && right.x > 0 && down.y > 0; }
    bool OnlyMoves() const
    {
        const auto isOne = [](float scale) { return std::abs(scale - 1) < 1e-4f; };
        return IsUpright() && isOne(right.x) && isOne(down.y);
    }

    // The least and the greatest coordinates that a rectangle reaches.
    std::pair<Vector2, Vector2> ReachOf(const Rect& rect) const
    {
        const Vector2 a = (*this)({rect.x, rect.y}), b = (*this)({rect.XMax(), rect.y});
        const Vector2 c = (*this)({rect.x, rect.YMax()}), d = (*this)({rect.XMax(), rect.YMax()});
        const auto [left, right] = std::minmax({a.x, b.x, c.x, d.x});
        const auto [top, bottom] = std::minmax({a.y, b.y, c.y, d.y});
        return {{left, top}, {right, bottom}};
    }
};

struct PixelRect {
    int left = 0;
    int top = 0;
    int right = 0;
    int bottom = 0;

    bool IsEmpty() const { return left >= right || top >= bottom; }
    PixelRect Within(const PixelRect& o) const
    {
        return {std::max(left, o.left), std::max(top, o.top), std::min(right, o.right), std::min(bottom, o.bottom)};
    }
};

// How a texture is coloured on its way to the canvas.
struct Coat {
    Color tint{1, 1, 1, 1};
    Color haze;  // of the air before it, whose share its opacity is
};

// The few things that a painter needs of the surface below: a window's renderer or plain memory. All in pixels.
class Canvas {
public:
    class Texture {
    public:
        virtual ~Texture() = default;
        int width = 0;
        int height = 0;
        bool isOpaque = false;  // all of it
        Vector2 origin;
    };

    static std::unique_ptr<Canvas> InMemory(int width, int height);
    static std::unique_ptr<Canvas> InWindow(const std::string& title, int width, int height);
    virtual ~Canvas() = default;

    virtual int Width() const = 0;
    virtual int Height() const = 0;
    virtual Vector2 WindowScale() const { return {1, 1}; }  // pixels for each point of the window
    virtual double BeatsPerSecond() const { return 60; }    // at which a new frame is shown
    virtual bool IsHidden() const { return false; }         // minimised, or behind all else
    virtual void SetSize(int, int) {}                       // of a window's frame, which is then stretched to it

    virtual void Begin(Color background) = 0;
    virtual bool Keep() { return false; }  // the frame before, in the place of the one just begun; false if it's gone
    virtual void End() {}
    virtual const Bitmap& Read() = 0;  // the frame as it is now

    // What may be far is copied with haze, too.
    virtual std::unique_ptr<Texture> Upload(Bitmap, bool mayBeFar = false) = 0;
    virtual void Clip(const PixelRect&) = 0;
    virtual void Copy(const Texture&, const Affine& toCanvas, const Coat&) = 0;
    virtual void Fill(const PixelRect&, Color) = 0;
    virtual void Triangles(std::span<const Vertex>) = 0;
};

}
