#include "engine/ui/display.h"

#include <algorithm>
#include <cmath>

#include "engine/app/engine.h"
#include "engine/app/frame_figures.h"
#include "engine/core/numbers.h"
#include "engine/core/stop_watch.h"
#include "engine/input/input.h"
#include "engine/render/drawings_ahead.h"
#include "engine/render/painter.h"
#include "engine/render/screen.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/selectable.h"

namespace engine {

Display& Display::Current() { return Own<Display>(); }

void Display::SetDevice(Vector2 pixels, const Rect& safeArea, float dotsPerCentimetre)
{
    _pixels = pixels;
    _safeArea = safeArea;
    Input::Current().SetDotsPerCentimetre(dotsPerCentimetre);
}

Orientation Display::Orientation() const
{
    return _pixels.x > _pixels.y ? engine::Orientation::Landscape : engine::Orientation::Portrait;
}

float Display::PixelsPerUnit() const { return std::min(_pixels.x / Screen::Design.x, _pixels.y / Screen::Design.y); }

// ---- Drawing ----

namespace {

constexpr float PressDepth = 4;  // how far the contents of a pressed button go down

// From the parent's pivot to that of the rectangle.
void Enter(Painter& painter, const Transform& place)
{
    painter.Move({place.position.x, -place.position.y});
    Vector2 scale(place.scale);
    if (place.rotation != Quaternion::Identity) {
        // Seen from the front: what turns about an upright axis grows narrow, and shows its back mirrored.
        const Vector2 up(place.rotation * Vector3::Up), right(place.rotation * Vector3::Right);
        const float height = up.Length();
        const Vector2 direction = height > 1e-4f ? up / height : Vector2{0, 1};
        painter.Turn(std::atan2(direction.x, direction.y) * RadiansToDegrees);
        scale = scale * Vector2{Dot(right, {direction.y, -direction.x}), height};
    }
    if (scale != Vector2{1, 1}) painter.Scale(scale);
}

void DrawTree(Painter& painter, const Rectangle& rectangle);

void DrawChildren(Painter& painter, const Entity& parent)
{
    for (const auto* child : parent.Children()) {
        if (!child->IsActive() || child->IsDestroyed()) continue;
        const auto rectangle = child->Get<Rectangle>();
        if (!rectangle) {
            DrawChildren(painter, *child);
        } else if (!rectangle->On().canvas) {
            DrawTree(painter, *rectangle);
        }
    }
}

void DrawTree(Painter& painter, const Rectangle& rectangle)
{
    const auto& on = rectangle.On();
    const auto& place = rectangle.Place();
    if ((on.group && on.group->Alpha() <= 0) || place.scale.x == 0 || place.scale.y == 0) return;
    const auto scope = painter.Keep();
    Enter(painter, place);
    if (on.group) painter.Fade(on.group->Alpha());
    const Vector2 size = rectangle.SettledSize(), pivot = rectangle.Pivot();
    const Rect area{-pivot.x * size.x, (pivot.y - 1) * size.y, size.x, size.y};
    const auto* widget = on.selectable;
    bool isFirst = true;
    for (auto* graphic : on.graphics) {
        if (!graphic->IsEnabled()) continue;
        graphic->Draw(painter, area);
        // What stands on a button goes down and grows pale with it.
        if (!std::exchange(isFirst, false) || !widget) continue;
        if (widget->IsPressed()) painter.Move({0, PressDepth});
        if (widget->CurrentLook() == Look::Disabled) painter.Fade(0.5f);
    }
    if (on.cuts) painter.Clip(area);
    DrawChildren(painter, rectangle.Self());
}

// To where a canvas within another one hangs.
void EnterAbove(Painter& painter, const Entity* parent)
{
    if (!parent) return;
    EnterAbove(painter, parent->Parent());
    Enter(painter, parent->place);
    const auto group = parent->Get<CanvasGroup>();
    if (group) painter.Fade(group->Alpha());
}

}

void Display::DrawTo(Painter& painter)
{
    const WorkWatch watch;
    auto& figures = Own<FrameFigures>();
    figures.Copies = figures.Triangles = figures.TextureChanges = 0;
    Layout::Current().Run();  // nothing to do, unless something changed since the last frame
    // Milliseconds of a frame: for drawings that will be needed, and all that it may take with those it lacks.
    constexpr double spare = 4, whole = 9;
    const auto draw = [&] {
        for (const auto* layer : Layout::Current().Layers()) {
            if (!layer->Self().IsActive() || layer->Self().IsDestroyed()) continue;
            const auto scope = painter.Keep();
            const float scale = Layout::PixelsPerUnit(*layer) / PixelsPerUnit();
            if (scale != 1) painter.Scale({scale, scale});
            painter.Move({0, Size().y / scale});  // y points up from here
            EnterAbove(painter, layer->Self().Parent());
            DrawTree(painter, *layer);
        }
    };
    const bool isWhole = painter.DrawFrame(draw, std::max(whole - figures.TickMilliseconds, 1.0));
    figures.DrawMilliseconds = watch.Milliseconds();
    figures.Missed = isWhole ? 0 : figures.Missed + 1;
    DrawingsAhead::Current().MakeSome(painter, isWhole ? spare : 0);
}

}
