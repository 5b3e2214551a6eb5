/*
 * Walks the trees of rectangles from the top down and gives each active one its size and place.
 * Run starts at the rectangles that hang in no other, with the screen as their space; SettleIn
 * places a rectangle by its anchors, and Settle lets a layout group arrange what is below before
 * the walk goes on. A parent has to be settled before its children, since they take their space
 * from it. The functions at the end tell groups and fitters how large a rectangle wants to be.
 */
#include "engine/ui/layout.h"

#include <algorithm>

#include "engine/app/engine.h"
#include "engine/ui/display.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/touches.h"
#include "engine/ui/ui_canvas.h"

namespace engine {

Layout::Layout()
{
    Engine::Current().AtLayout([this] { Run(); });
    Touches::Current();  // what lies on the screen can be touched
}

Layout& Layout::Current() { return Own<Layout>(); }

// ---- The screen ----

float Layout::ScaleOf(const Rectangle& top)
{
    const auto* canvas = top.On().canvas;
    if (!canvas || canvas->ReferenceSize() == Vector2()) return 1;
    const Vector2 screen = Display::Current().Size(), wanted = canvas->ReferenceSize();
    // The smaller ratio lets the whole design fit: 800 x 600 on a screen of 1600 x 900 gives
    // min(2, 1.5) = 1.5, and SpaceOf then about 1067 x 600.
    return std::min(screen.x / wanted.x, screen.y / wanted.y);
}

Vector2 Layout::SpaceOf(const Rectangle& top) { return Display::Current().Size() / ScaleOf(top); }

float Layout::PixelsPerUnit(const Rectangle& rectangle)
{
    const auto* top = &rectangle;
    while (const auto* above = top->Above()) top = above;
    return Display::Current().PixelsPerUnit() * ScaleOf(*top);
}

const std::vector<Rectangle*>& Layout::Layers()
{
    if (_treeChanged) {
        _treeChanged = false;
        _layers.clear();
        for (const auto& rectangle : World::Current().FindAll<Rectangle>(false)) {
            // A canvas inside another rectangle is a layer of its own as well.
            if (rectangle->On().canvas || !rectangle->Above()) _layers.push_back(rectangle.Get());
        }
        const auto order = [](const auto* layer) { return layer->On().canvas ? layer->On().canvas->Order() : 0; };
        // Stable, so layers of equal order stay as they were found.
        std::ranges::stable_sort(_layers, {}, order);
    }
    return _layers;
}

// ---- The pass ----

void Layout::Run()
{
    const Vector2 screen = Display::Current().Pixels();
    if (!_changed && screen == _screen) return;
    _screen = screen;
    _changed = false;  // what changes meanwhile counts for the next frame
    for (auto* layer : Layers()) {
        // A canvas that hangs in a rectangle is reached through its parent.
        if (!layer->Above()) SettleIn(*layer, SpaceOf(*layer), {});
    }
}

void Layout::SettleIn(Rectangle& rectangle, Vector2 space, Vector2 pivot)
{
    rectangle.Settle(space, pivot);
    if (const auto* fitter = rectangle.On().fitter; fitter && fitter->IsEnabled()) {
        fitter->Fit(rectangle);
        // The fitter measures the height at the settled width, hence once before it and once
        // after.
        rectangle.Settle(space, pivot);
    }
    Settle(rectangle);
}

void Layout::Settle(Rectangle& rectangle)
{
    const auto* group = rectangle.On().layout;
    if (group && group->IsEnabled()) group->Arrange(rectangle.SettledSize());
    SettleChildren(rectangle, rectangle.Self());
}

void Layout::SettleChildren(Rectangle& above, const Entity& parent)
{
    const auto* group = above.On().layout;
    const bool isArranged = group && group->IsEnabled();
    for (const auto* child : parent.Children()) {
        if (!child->IsActive() || child->IsDestroyed()) continue;
        const auto rectangle = child->Get<Rectangle>();
        if (!rectangle) {
            // An object without a rectangle is passed through: its children hang in the rectangle
            // above.
            SettleChildren(above, *child);
        } else if (isArranged && group->Arranges(*rectangle)) {
            // The group has placed it already; only what is below it is left to do.
            Settle(*rectangle);
        } else {
            SettleIn(*rectangle, above.SettledSize(), above.Pivot());
        }
    }
}

Vector2 ContentSize(const Rectangle& rectangle, float width)
{
    Vector2 wanted;
    const auto add = [&](Vector2 size) { wanted = {std::max(wanted.x, size.x), std::max(wanted.y, size.y)}; };
    const auto& parts = rectangle.On();
    for (auto* graphic : parts.graphics) add(graphic->WantedSize(width));
    if (parts.layout) add(parts.layout->WantedSize(width));
    return wanted;
}

Vector2 WantedSize(const Rectangle& rectangle, float width)
{
    const auto lower = rectangle.LowerAnchor(), upper = rectangle.UpperAnchor(), own = rectangle.SizeOffset();
    // Anchors that coincide on an axis mean a size of its own there; apart, they stretch, and the
    // content decides.
    const bool isWide = lower.x == upper.x, isHigh = lower.y == upper.y;
    if (isWide && isHigh) return own;
    const Vector2 content = ContentSize(rectangle, isWide ? own.x : width);
    return {isWide ? own.x : content.x, isHigh ? own.y : content.y};
}

void RebuildLayout(Rectangle& root)
{
    const auto* above = root.Above();
    Layout::Current().SettleIn(root, above ? above->Size() : Layout::SpaceOf(root), above ? above->Pivot() : Vector2());
}

}
