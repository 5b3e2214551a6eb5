/*
 * Leads each finger from press to release and hands typed text to the field that is being edited.
 * Begin searches the layers from the top and stores a touch with its gestures, the area to press
 * and the area to drag. Handle finds that touch again by the pointer's id and passes it to Move or
 * End. Once the finger has gone far enough, the press becomes a drag, which may change the area
 * that is told. The calls to areas can run code that changes the list of touches, so the steps
 * after them use copies or look the touch up again.
 */
#include "engine/ui/touches.h"

#include <algorithm>

#include "engine/app/engine.h"
#include "engine/input/gesture.h"
#include "engine/input/input.h"
#include "engine/rx/time.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/display.h"
#include "engine/ui/input_field.h"
#include "engine/ui/layout.h"
#include "engine/ui/rectangle.h"

namespace engine {

namespace {

constexpr float DragDistance = 12;  // units that a finger may wander within a tap

// Goes through a layer from above and notes what catches the point.
class Search {
public:
    explicit Search(std::vector<Ref<Graphic>>& found) : _found(found) {}

    void Below(const Rectangle& above, const Entity& parent, Vector2 point)
    {
        const auto& children = parent.Children();
        // Later children lie above earlier ones, so going backwards puts the uppermost hit first
        // in the list.
        for (auto child = children.rbegin(); child != children.rend(); ++child) {
            if (!(*child)->IsActive() || (*child)->IsDestroyed()) continue;
            const auto rectangle = (*child)->Get<Rectangle>();
            if (!rectangle) {
                // An object without a rectangle has no space of its own, so its children get the
                // same point.
                Below(above, **child, point);
            } else if (!rectangle->On().canvas) {
                In(*rectangle, point);
            }
        }
    }

    // `point` is in the space of the parent, from its pivot.
    void In(const Rectangle& rectangle, Vector2 point)
    {
        const auto& place = rectangle.Place();
        // Nothing with a scale of zero can be hit, and the division below would fail.
        if (place.scale.x == 0 || place.scale.y == 0) return;
        const auto& on = rectangle.On();
        // Such a group takes its whole branch out of the search, children included.
        if (on.group && !on.group->BlocksTouches()) return;
        const Vector2 moved = point - Vector2(place.position);
        const Vector2 turned =
            place.rotation == Quaternion::Identity ? moved : Vector2(place.rotation.Inverse() * Vector3(moved));
        // Position, rotation and scale are undone in turn: a point at 30 with the place at 10 and
        // scale 2 is at 10 in local units.
        const Vector2 local{turned.x / place.scale.x, turned.y / place.scale.y};
        const Vector2 size = rectangle.SettledSize(), corner = size * rectangle.Pivot() * -1.0f;
        const bool isInside = Rect{corner.x, corner.y, size.x, size.y}.Contains(local);
        // Children come before the rectangle's own graphics because they lie above them. They may
        // stick out of it, so a point outside still reaches them unless the rectangle cuts.
        if (!on.cuts || isInside) Below(rectangle, rectangle.Self(), local);
        if (!isInside) return;
        for (auto graphic = on.graphics.rbegin(); graphic != on.graphics.rend(); ++graphic) {
            if ((*graphic)->IsEnabled() && (*graphic)->CatchesTouches()) _found.push_back(*graphic);
        }
    }

private:
    std::vector<Ref<Graphic>>& _found;
};

}

Touches::Touches()
{
    Input::Current().pointerChanged.Subscribe([this](const Pointer& pointer) { Handle(pointer); }).AddTo(this);
    Input::Current()
        .typed
        .Subscribe([this](const std::string& text) {
            if (_edited) _edited->Type(text);
        })
        .AddTo(this);
    Input::Current()
        .composed
        .Subscribe([this](const std::string& draft) {
            if (_edited) _edited->Compose(draft);
        })
        .AddTo(this);
    Input::Current()
        .keyPressed
        .Subscribe([this](Key key) {
            if (!_edited) return;
            if (_edited->IsComposing()) return Input::Current().Swallow(key);  // the input method had it
            if (key == Key::Backspace) _edited->EraseLast();
            if (key == Key::Return || key == Key::Escape) {
                Input::Current().Swallow(key);
                _edited->EndEdit();
            }
        })
        .AddTo(this);
}

Touches& Touches::Current() { return Own<Touches>(); }

// ---- What lies there ----

std::vector<Ref<Graphic>> Touches::At(Vector2 screenPoint) const
{
    Layout::Current().Run();  // what came since the last frame is in the way as well
    std::vector<Ref<Graphic>> found;
    Search search(found);
    const auto& layers = Layout::Current().Layers();
    for (auto layer = layers.rbegin(); layer != layers.rend(); ++layer) {
        // A layer on its own turns pixels into its units: 300 pixels at 2 per unit are 150. One
        // that lies below a rectangle takes the point from that rectangle instead.
        Vector2 point = screenPoint / Layout::PixelsPerUnit(**layer);
        if (const auto* above = (*layer)->Above()) point = above->ToLocal(screenPoint);
        if ((*layer)->Self().IsActive() && !(*layer)->Self().IsDestroyed()) search.In(**layer, point);
    }
    return found;
}

namespace {

// From what was hit outwards.
Ref<TouchArea> NearestArea(const Entity& from, bool takesDrags)
{
    for (const auto* at = &from; at; at = at->Parent()) {
        const auto area = at->Get<TouchArea>();
        if (area && area->IsEnabled() && (!takesDrags || area->TakesDrags())) return area;
    }
    return {};
}

// Of views that lie within each other, the nearest that scrolls the way the finger goes.
Ref<TouchArea> FollowerOf(const Ref<TouchArea>& nearest, Vector2 way)
{
    // `nearest` must not be empty; Move begins no drag without one. If no area follows this way,
    // the nearest keeps the drag.
    for (const auto* at = &nearest->Self(); at; at = at->Parent()) {
        const auto area = at->Get<TouchArea>();
        if (area && area->IsEnabled() && area->TakesDrags() && area->Follows(way)) return area;
    }
    return nearest;
}

std::vector<Ref<Gesture>> GesturesAbove(const Entity& from)
{
    std::vector<Ref<Gesture>> all;
    for (const auto* at = &from; at; at = at->Parent()) {
        for (const auto& component : at->Components()) {
            if (auto* gesture = dynamic_cast<Gesture*>(component.get())) all.push_back(gesture);
        }
    }
    return all;
}

std::vector<Ref<Gesture>> GesturesOfTheWholeScreen()
{
    auto all = World::Current().FindAll<Gesture>(false);
    // Gestures on an object with a rectangle are left out here, as they are heard through
    // GesturesAbove when something in their branch is hit.
    std::erase_if(all, [](const auto& gesture) { return bool(gesture->template Get<Rectangle>()); });
    return all;
}

}

Ref<TouchArea> Touches::TargetAt(Vector2 screenPoint) const
{
    const auto found = At(screenPoint);
    // Only the uppermost graphic counts. If no area lies above it in the tree, the answer is none,
    // even where another area lies beneath the finger.
    return found.empty() ? Ref<TouchArea>() : NearestArea(found.front()->Self(), false);
}

bool Touches::IsMeant(const Ref<TouchArea>& area, Vector2 screenPoint) const
{
    constexpr double doubleTap = 0.25;
    constexpr float sameSpot = 48;
    // A quick second tap on the same spot that meets another area belongs to the tap before, as
    // when the first one closed a window over a button. Quick taps on one and the same area all
    // count.
    if (area == _lastTap.target || Time().real - _lastTap.time >= doubleTap) return true;
    return Distance(screenPoint, _lastTap.position) > sameSpot * Display::Current().PixelsPerUnit();
}

// ---- Fingers ----

void Touches::Edit(const Ref<InputField>& field)
{
    // The field is taken out before EndEdit runs, so a call back into Edit from there finds
    // nothing to end again.
    const auto before = std::exchange(_edited, {});
    if (before && before != field) before->EndEdit();
    _edited = field;
    Input::Current().SetTyping(bool(field));
}

void Touches::Handle(const Pointer& pointer)
{
    if (pointer.phase == PointerPhase::Began) return Begin(pointer);
    const auto touch = std::ranges::find(_touches, pointer.id, &Touch::id);
    // A finger whose beginning wasn't stored is ignored.
    if (touch == _touches.end()) return;
    // The last part is the step since the previous event, so it is taken before the stored
    // position is overwritten.
    const PointerEvent event{pointer.id, pointer.position, touch->pressPosition, pointer.position - touch->position};
    touch->position = pointer.position;
    for (const auto& gesture : std::vector(touch->gestures)) {
        if (gesture) gesture->Follow(pointer);
    }
    if (pointer.phase == PointerPhase::Moved) return Move(*touch, event);
    const Touch ended = *touch;
    // The touch leaves the list before End tells anyone, so whatever runs there finds this finger
    // gone.
    _touches.erase(touch);
    End(ended, event, pointer.phase == PointerPhase::Cancelled);
}

void Touches::Begin(const Pointer& pointer)
{
    const auto found = At(pointer.position);
    Touch touch{pointer.id, {}, {}, {}, pointer.position, pointer.position};
    if (found.empty()) {
        touch.gestures = GesturesOfTheWholeScreen();
    } else {
        touch.gestures = GesturesAbove(found.front()->Self());
        touch.pressed = NearestArea(found.front()->Self(), false);
        touch.dragged = NearestArea(found.front()->Self(), true);
        // Only the press is refused; the area may still be dragged.
        if (touch.pressed && !IsMeant(touch.pressed, pointer.position)) touch.pressed = {};
    }
    // A press on anything but the edited field ends the editing, before the new area hears of it.
    if (_edited && Ref<TouchArea>(_edited) != touch.pressed) _edited->EndEdit();
    _touches.push_back(touch);
    const PointerEvent event{pointer.id, pointer.position, pointer.position, {}};
    for (const auto& gesture : touch.gestures) {
        if (gesture) gesture->Follow(pointer);
    }
    // What may be dragged is told as well: it stops gliding.
    if (touch.dragged && touch.dragged != touch.pressed) touch.dragged->PointerDown(event);
    if (touch.pressed) touch.pressed->PointerDown(event);
}

// The finger turns from pressing to moving something, which may lie further out.
void Touches::BeginDrag(Touch& touch, const PointerEvent& event)
{
    const auto nearest = touch.dragged;
    // The direction is that of the whole way since the press, not of the last small step.
    const auto dragged = FollowerOf(nearest, event.position - event.pressPosition);
    touch.isDragging = true;
    touch.dragged = dragged;
    for (auto& other : _touches) {
        // Of two fingers on one thing, the later moves it.
        if (other.id != touch.id && other.isDragging && other.dragged == dragged) other.dragged = {};
    }
    // An area that is pressed but not dragged loses the press here, so End later tells it neither
    // a release nor a click.
    const auto pressed = touch.pressed == dragged ? Ref<TouchArea>() : std::exchange(touch.pressed, {});
    // From here on only local copies are used, as the calls may change the list in which `touch`
    // lies.
    if (pressed) pressed->PointerExit(event);
    // Begin told the nearest area of a press, so it gets its release, and the new one gets a press
    // before its drag. In a sideways list within an upright page, a finger going up releases the
    // list and moves the page.
    if (nearest != dragged) {
        if (nearest) nearest->PointerUp(event);
        if (dragged) dragged->PointerDown(event);
    }
    if (dragged) dragged->BeginDrag(event);
}

void Touches::Move(Touch& touch, const PointerEvent& event)
{
    const int id = touch.id;
    const float limit = DragDistance * Display::Current().PixelsPerUnit();
    // Measured from the press, so that slow movement adds up. At 2 pixels per unit the limit is 24
    // pixels.
    const bool isFar = (event.position - event.pressPosition).Length() > limit;
    if (!touch.isDragging && touch.dragged && isFar) BeginDrag(touch, event);
    // BeginDrag may have changed the list, so the touch is looked up again by the id kept above.
    const auto now = std::ranges::find(_touches, id, &Touch::id);
    if (now == _touches.end()) return;
    if (now->isDragging) {
        if (now->dragged) now->dragged->Drag(event);
        return;
    }
    if (now->pressed && now->isInside && !now->pressed->Frame().Contains(event.position)) {
        // The exit is told once, and coming back isn't told. A release back on the area can still
        // click it.
        now->isInside = false;
        now->pressed->PointerExit(event);
    }
}

void Touches::End(Touch touch, const PointerEvent& event, bool isCancelled)
{
    // The drag ends before the release is told; Scroller relies on this to see in PointerUp
    // whether a tween is already under way.
    if (touch.isDragging && touch.dragged) touch.dragged->EndDrag(event);
    if (touch.dragged && touch.dragged != touch.pressed) touch.dragged->PointerUp(event);
    if (touch.pressed) touch.pressed->PointerUp(event);
    // The target is searched again after the release was told, so an area that has been covered or
    // removed by then gets no click.
    const bool isClick =
        !isCancelled && !touch.isDragging && touch.pressed && TargetAt(event.position) == touch.pressed;
    if (!isClick) return;
    // Noted before the click is told, because the click may change what lies under the finger, and
    // IsMeant judges the next tap by this.
    _lastTap = {touch.pressed, event.position, Time().real};
    touch.pressed->PointerClick(event);
}

}
