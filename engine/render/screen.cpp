/*
 * Owns a canvas and the painter that draws on it, and converts between the canvas's pixels, the
 * design's units and points on the window. Begin hands out the painter, drawing follows, and End
 * finishes the frame. The painter is built for one scale, so SetResolution replaces it, and a
 * reference from an earlier Begin must not be kept across that call.
 */
#include "engine/render/screen.h"

#include <algorithm>

#include "engine/core/large_memory.h"
#include "engine/render/canvas.h"

namespace engine {

std::unique_ptr<Screen> Screen::InWindow(const std::string& title, int width, int height)
{
    WarmUp();
    return std::unique_ptr<Screen>(new Screen(Canvas::InWindow(title, width, height)));
}

std::unique_ptr<Screen> Screen::InMemory(int width, int height)
{
    return std::unique_ptr<Screen>(new Screen(Canvas::InMemory(width, height)));
}

void Screen::WarmUp() { LargeMemory::WarmUp(80 << 20); }

Screen::Screen(std::unique_ptr<Canvas> canvas)
    : _canvas(std::move(canvas)),
      _pixels(float(_canvas->Width()), float(_canvas->Height())),
      _painter(std::make_unique<Painter>(*_canvas, PixelsPerUnit()))
{
}

Screen::~Screen() = default;

// The smaller ratio lets the whole design fit: 1500 x 2001 pixels give min(2, 1.5) = 1.5, and Size
// is then 1000 x 1334 units.
float Screen::PixelsPerUnit() const { return std::min(_canvas->Width() / Design.x, _canvas->Height() / Design.y); }
Vector2 Screen::Size() const { return Vector2{float(_canvas->Width()), float(_canvas->Height())} / PixelsPerUnit(); }

Vector2 Screen::ToPixels(Vector2 windowPoint) const
{
    const Vector2 at = windowPoint * _canvas->WindowScale();
    return {at.x, _pixels.y - at.y};
}

double Screen::BeatsPerSecond() const { return _canvas->BeatsPerSecond(); }
bool Screen::IsHidden() const { return _canvas->IsHidden(); }

void Screen::SetResolution(Vector2 pixels)
{
    // A request that is too wide falls back to both own dimensions, which keeps the shape.
    if (pixels.x > _pixels.x) pixels = _pixels;
    const int width = static_cast<int>(pixels.x), height = static_cast<int>(pixels.y);
    if (width < 1 || height < 1 || (width == _canvas->Width() && height == _canvas->Height())) return;
    _painter.reset();  // its textures are of the old scale
    _canvas->SetSize(width, height);
    _painter = std::make_unique<Painter>(*_canvas, PixelsPerUnit());
}

Painter& Screen::Begin(Color background)
{
    _canvas->Begin(background);
    return *_painter;
}

void Screen::End() { _canvas->End(); }
void Screen::SavePng(const std::string& path) { WritePng(_canvas->Read(), path); }

}
