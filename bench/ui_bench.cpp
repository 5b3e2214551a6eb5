/*
 * Measures drawing, layout, copying and touch search on one large menu. Building a Menu already
 * runs one tick and one draw, so the loops start from a menu that has been laid out and shown.
 * Drawing goes to a screen in memory. The layout benchmarks call the layout directly, without the
 * rest of a tick, so that their numbers hold nothing else.
 */
#include <benchmark/benchmark.h>

#include "engine/app/engine.h"
#include "engine/input/input.h"
#include "engine/render/painter.h"
#include "engine/render/screen.h"
#include "engine/ui/button.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/touches.h"

using namespace engine;

namespace {

// A full menu: a backdrop, and a grid of 60 tiles with a panel, a picture, two texts and a button each.
struct Menu {
    // Has to stay the first member: members are initialised in the order of their declaration, and
    // root already asks for the current World.
    Engine engine;
    Entity& root = World::Current().NewEntity("Menu");
    std::unique_ptr<Screen> screen = Screen::InMemory(750, 1334);
    Ref<Label> counter;

    Entity& Box(const char* name, Entity& parent, Vector2 at, Vector2 size)
    {
        auto& box = World::Current().NewEntity(name, &parent);
        const auto frame = box.Add<Rectangle>();
        frame->SetSize(size);
        frame->SetAnchoredPosition(at);
        return box;
    }

    Menu()
    {
        root.Add<Rectangle>();
        root.Add<Image>()->SetStyle("screen");
        root.Add<GridLayout>()->SetCellSize({140, 104});
        for (int i = 0; i < 60; ++i) {
            auto& tile = Box("Tile", root, {}, {140, 104});
            tile.Add<Image>()->SetStyle("row");
            Box("Sign", tile, {-44, 20}, {48, 48}).Add<Image>()->SetIcon(i % 2 ? "gold" : "gift");
            const auto name = Box("Name", tile, {20, 30}, {80, 40}).Add<Label>();
            name->SetStyle("text-small");
            name->SetText("贈り物" + std::to_string(i));
            // Overwritten with each tile, so that it ends as the text of the last one, "x413" (59
            // * 7).
            counter = Box("Count", tile, {20, 0}, {80, 40}).Add<Label>();
            counter->SetText("x" + std::to_string(i * 7));
            auto& button = Box("Take", tile, {0, -32}, {120, 36});
            button.Add<Image>()->SetStyle("button");
            button.Add<Button>();
        }
        engine.Tick(1.0 / 60);
        Draw();
    }

    void Draw()
    {
        Display::Current().DrawTo(screen->Begin(Color::Black));
        screen->End();
    }
};

void MenuDraws(benchmark::State& state)
{
    Menu menu;
    for (auto _ : state) menu.Draw();
}
BENCHMARK(MenuDraws)->Unit(benchmark::kMillisecond);

void MenuLiesStill(benchmark::State& state)
{
    Menu menu;
    // Nothing has changed since the last run, so this is the price of a layout that finds nothing
    // new.
    for (auto _ : state) Layout::Current().Run();
}
BENCHMARK(MenuLiesStill)->Unit(benchmark::kMicrosecond);

void MenuCounts(benchmark::State& state)  // one text changes in each frame
{
    Menu menu;
    std::int64_t count = 0;
    for (auto _ : state) {
        // Runs through 1 to 99 and then 0, so the new number differs from the one before in each
        // round.
        menu.counter->SetText(++count % 100);
        Layout::Current().Run();
    }
}
BENCHMARK(MenuCounts)->Unit(benchmark::kMicrosecond);

void MenuOpens(benchmark::State& state)  // copied, woken, laid out
{
    Menu menu;
    // The template sleeps, so that waking the copy falls into the measured part.
    menu.root.SetActive(false);
    for (auto _ : state) {
        auto& copy = World::Current().Clone(menu.root);
        copy.SetActive(true);
        Layout::Current().Run();
        // Clearing away isn't part of opening. The tick comes after Destroy and within the pause,
        // and copies don't pile up from round to round.
        state.PauseTiming();
        copy.Destroy();
        menu.engine.Tick(1.0 / 60);
        state.ResumeTiming();
    }
}
BENCHMARK(MenuOpens)->Unit(benchmark::kMicrosecond);

void MenuIsTapped(benchmark::State& state)
{
    Menu menu;
    for (auto _ : state) benchmark::DoNotOptimize(Touches::Current().TargetAt({375, 700}));
}
BENCHMARK(MenuIsTapped)->Unit(benchmark::kMicrosecond);

}
