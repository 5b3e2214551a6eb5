#include <benchmark/benchmark.h>

#include "engine/app/engine.h"
#include "engine/object/template.h"
#include "engine/render/canvas.h"
#include "engine/render/drawings_ahead.h"
#include "engine/render/painter.h"
#include "engine/render/sheets.h"
#include "engine/ui/display.h"

using namespace engine;

namespace {

// Draws nothing, but counts how often a graphics chip would have to change its texture.
class CountingCanvas final : public Canvas {
public:
    int changes = 0;

    int Width() const override { return 750; }
    int Height() const override { return 1334; }
    void Begin(Color) override { changes = 0, _last = nullptr; }
    const Bitmap& Read() override { return _frame; }
    std::unique_ptr<Texture> Upload(Bitmap bitmap, bool mayBeFar) override
    {
        auto made = std::make_unique<Placed>();
        made->width = bitmap.width, made->height = bitmap.height;
        const int height = (bitmap.height + 2) * (mayBeFar ? 2 : 1);
        if (Sheets::Fits(bitmap.width + 2, height)) made->place = _sheets.Put(bitmap.width + 2, height);
        return made;
    }
    void Clip(const PixelRect&) override {}
    void Copy(const Texture& texture, const Affine&, const Coat&) override
    {
        const auto& placed = static_cast<const Placed&>(texture);
        Use(placed.place.sheet ? static_cast<const void*>(placed.place.sheet.get()) : &placed);
    }
    void Fill(const PixelRect&, Color) override { Use(this); }
    void Triangles(std::span<const Vertex>) override { Use(this); }

private:
    struct Placed : Texture {
        ~Placed() override
        {
            if (place.sheet) Sheets::Remove(place);
        }
        Sheets::Place place;
    };
    void Use(const void* what)
    {
        if (std::exchange(_last, what) != what) ++changes;
    }

    Sheets _sheets;
    Bitmap _frame{1, 1};
    const void* _last = nullptr;
};

// A party of one among enemies, in each of the six places. It has 6 ms and 100 changes.
void DrawARun(benchmark::State& state, const char* place)
{
    Engine engine;
    Instantiate(std::string("Samples/Scenery/") + place);
    const auto canvas = Canvas::InMemory(750, 1334);
    Painter painter(*canvas, 1);
    CountingCanvas counting;
    Painter counted(counting, 1);
    const auto frame = [&](Canvas& on, Painter& with) {
        engine.Tick(1.0 / 60);
        on.Begin(Color::Black);
        Display::Current().DrawTo(with);
    };
    do frame(*canvas, painter);
    while (!DrawingsAhead::Current().IsEmpty());
    for (int i = 0; i < 60; ++i) frame(*canvas, painter);
    for (auto _ : state) frame(*canvas, painter);
    int most = 0;
    for (int i = 0; i < 60; ++i) {
        frame(counting, counted);
        most = std::max(most, counting.changes);
    }
    state.counters["changes"] = most;
}

}

BENCHMARK_CAPTURE(DrawARun, Prairie, "prairie")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(DrawARun, Glacier, "glacier")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(DrawARun, Volcano, "volcano")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(DrawARun, Temple, "temple")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(DrawARun, WorldTree, "worldtree")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(DrawARun, Sky, "sky")->Unit(benchmark::kMillisecond);
