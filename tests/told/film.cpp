/*
 * Draws the display small into memory and joins each shot to the right end of one strip. When the
 * film is destroyed, the strip is written as the new record or compared with the old one, and a
 * difference fails the running test.
 */
#include "tests/told/film.h"

#include "engine/app/engine.h"
#include "engine/app/frame_figures.h"
#include "engine/core/files.h"
#include "engine/render/canvas.h"
#include "engine/render/painter.h"
#include "engine/render/screen.h"
#include "engine/ui/display.h"

using namespace engine;

namespace {

constexpr int Width = 150, Height = 267;
constexpr std::uint32_t Kept = 0xfff8f8f8;  // of a pixel: who looks sees no difference, and the file is half as large
constexpr int Tolerance = 16;               // of 255; letters may be drawn a bit differently elsewhere
constexpr int FewPixels = 10;

bool IsAlike(std::uint32_t a, std::uint32_t b)
{
    // Goes through the three low bytes and leaves out the highest. 200 and 216 are alike, 200 and
    // 217 are not.
    for (int shift = 0; shift < 24; shift += 8) {
        const int difference = static_cast<int>(a >> shift & 255) - static_cast<int>(b >> shift & 255);
        if (std::abs(difference) > Tolerance) return false;
    }
    return true;
}

}

void Film::Shoot()
{
    const auto canvas = Canvas::InMemory(Width, Height);
    Painter painter(*canvas, Width / Screen::Design.x);
    // Draws anew for as long as the frame figures report something missed, so that no half-drawn
    // picture gets into the strip.
    do {
        canvas->Begin(Color::Black);
        Display::Current().DrawTo(painter);
        canvas->End();
    } while (Own<FrameFigures>().Missed > 0);

    Bitmap longer(_strip.width + Width, Height);
    std::ranges::fill(longer.pixels, Pixel(Color::Black));
    Lay(_strip, longer, 0, 0);
    Lay(canvas->Read(), longer, _strip.width, 0);
    for (auto& pixel : longer.pixels) pixel &= Kept;
    _strip = std::move(longer);
}

Film::~Film()
{
    const auto path = "tests/records/" + _name + ".png", now = "build/" + _name + ".png";
    // That RECORD is set is enough; its value isn't read.
    if (std::getenv("RECORD")) {
        WritePng(_strip, path);
        return;
    }
    const auto known = ReadPicture(path);
    // The loops below read both pictures at the same places, so the sizes must match first.
    if (known.width != _strip.width || known.height != _strip.height) {
        ADD_FAILURE() << path << " has another length";
        return;
    }
    std::map<int, int> differences;  // in each picture
    for (int y = 0; y < Height; ++y) {
        for (int x = 0; x < _strip.width; ++x) {
            // Pictures count from 1: column 310 is in 310 / 150 + 1 = 3.
            if (!IsAlike(known.Row(y)[x], _strip.Row(y)[x])) ++differences[x / Width + 1];
        }
    }
    std::erase_if(differences, [](const auto& one) { return one.second <= FewPixels; });
    if (differences.empty()) return;
    WritePng(_strip, now);
    ADD_FAILURE() << path << " differs from now on in picture " << differences.begin()->first << ": look at " << now
                  << ". If that is meant, run the test with RECORD=1.";
}
