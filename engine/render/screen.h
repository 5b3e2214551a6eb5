#pragma once

#include <memory>
#include <string>

#include "engine/core/color.h"
#include "engine/core/geometry.h"

namespace engine {

class Canvas;
class Painter;

// What one sees: a window, or memory where there is no display. Both are drawn with the same calls:
//     auto& painter = screen.Begin(sky);
//     painter.Panel("panel", {40, 200, 670, 800});
//     screen.End();
// Lengths are units of the design, 750 x 1334 on the reference phone. Another screen scales them so that this much
// always fits, and shows more where its shape differs.
class Screen {
public:
    static constexpr Vector2 Design{750, 1334};

    static std::unique_ptr<Screen> InWindow(const std::string& title, int width, int height);  // in pixels
    static std::unique_ptr<Screen> InMemory(int width, int height);
    // Touches the memory that many drawings will take, before a frame has to. A window does so by itself.
    static void WarmUp();
    ~Screen();
    Screen(const Screen&) = delete;
    Screen& operator=(const Screen&) = delete;

    Vector2 Size() const;  // in units, at least the design's
    float PixelsPerUnit() const;

    // Its own pixels, whatever resolution the frames have.
    Vector2 Pixels() const { return _pixels; }
    Vector2 ToPixels(Vector2 windowPoint) const;  // where a finger on the window lies, from the lower left corner

    double BeatsPerSecond() const;  // at which it shows a new frame
    bool IsHidden() const;          // nobody sees the window

    // Of a window's frames, which are then stretched to it. More than it has would be drawn for nothing.
    void SetResolution(Vector2 pixels);

    Painter& Begin(Color background);
    void SavePng(const std::string& path);  // the frame being drawn, before its end
    void End();                             // shows it

private:
    explicit Screen(std::unique_ptr<Canvas>);

    std::unique_ptr<Canvas> _canvas;
    const Vector2 _pixels;
    std::unique_ptr<Painter> _painter;
};

}
