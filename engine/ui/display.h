#pragma once

#include <memory>

#include "engine/core/geometry.h"
#include "engine/rx/subject.h"

namespace engine {

class Painter;
class Screen;

enum class Orientation : std::uint8_t { Portrait, Landscape };

// What the device is like, and what shows on it. Pixels from the lower left corner.
class Display {
public:
    static Display& Current();

    Vector2 Pixels() const { return _pixels; }
    Rect SafeArea() const { return _safeArea; }  // free of notches and gesture bars
    engine::Orientation Orientation() const;
    void SetDevice(Vector2 pixels, const Rect& safeArea, float dotsPerCentimetre = 128);

    float PixelsPerUnit() const;
    Vector2 Size() const { return _pixels / PixelsPerUnit(); }  // in units of the design

    // The size at which the window's frames are drawn; nothing: its own. Everything else counts in the device's pixels.
    Vector2 Resolution() const { return _resolution; }
    void SetResolution(Vector2 pixels) { _resolution = pixels; }

    // How often a second the window shows a frame; 0: as often as the screen does.
    int FrameRate() const { return _frameRate; }
    void SetFrameRate(int framesPerSecond) { _frameRate = framesPerSecond; }

    // Whether it may go dark when nobody touches it.
    bool MaySleep() const { return _maySleep; }
    void SetMaySleep(bool may) { _maySleep = may; }

    void DrawTo(Painter& painter);  // all canvases, in their order

private:
    Vector2 _pixels{750, 1334};
    Rect _safeArea{0, 0, 750, 1334};
    Vector2 _resolution;
    int _frameRate = 0;
    bool _maySleep = false;
};

}
