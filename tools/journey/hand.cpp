/*
 * Plays the part of a finger, a keyboard and a pair of eyes: finds things by name, checks whether
 * a touch would reach them, and feeds presses and moves to Input. Time passes in Frame alone,
 * which runs the function given at the start, measures it if asked and takes pictures for a film.
 * The waiting methods are loops around it, with deadlines on Time().real. Reach stands behind the
 * taps that wait, and TryTap takes a single look instead. Positions are in pixels of the display.
 */
#include "tools/journey/hand.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>

#include "engine/app/engine.h"
#include "engine/app/frame_figures.h"
#include "engine/core/exception.h"
#include "engine/core/files.h"
#include "engine/core/stop_watch.h"
#include "engine/object/world.h"
#include "engine/render/screen.h"
#include "engine/rx/time.h"
#include "engine/ui/display.h"
#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/selectable.h"
#include "engine/ui/touches.h"

namespace tools {

using namespace engine;

namespace {

constexpr int Finger = 1;

std::string PathOf(const Entity& entity)
{
    return entity.Parent() ? PathOf(*entity.Parent()) + "/" + entity.Name() : entity.Name();
}

// The entity counts as within itself; running out of parents gives false.
bool IsWithin(const Entity* entity, const Entity& above)
{
    while (entity && entity != &above) entity = entity->Parent();
    return entity;
}

// The open menu and what lies over it.
std::string Where()
{
    std::string names;
    for (const auto& scene : World::Current().Scenes()) {
        for (const auto* root : scene->Roots()) {
            const auto& name = root->Name();
            const bool isScreen = name.starts_with("Menu_") || name.ends_with("Dialog") || name.ends_with("Window");
            if (isScreen && root->IsActive()) names += (names.empty() ? "" : ", ") + name;
        }
    }
    return names.empty() ? "" : " (open: " + names + ")";
}

// What keeps a finger from the middle of the thing; empty if nothing does.
std::string Obstacle(Entity& entity, Vector2 at)
{
    // The checks go from the plainest reason to the subtlest, and the first that applies is
    // returned. Reach puts it into its error message.
    const Vector2 screen = Display::Current().Pixels();
    if (!Rect{0, 0, screen.x, screen.y}.Contains(at)) return "it lies outside of the screen";
    const auto selectable = entity.GetInParent<Selectable>();
    if (selectable && !selectable->CanBeUsed()) return "it is not interactable";
    const auto hits = Touches::Current().At(at);
    if (hits.empty()) return "nothing there takes a touch";
    const auto& hit = hits.front()->Self();
    // A label in a button is reached through the button.
    const auto area = entity.GetInParent<TouchArea>(), target = Touches::Current().TargetAt(at);
    // Two ways to pass: the foremost hit belongs to the thing, or the touch goes to the same area
    // that the thing lies in. For a label on a button the hit may be the button's background,
    // which isn't within the label, but both lead to the button's area.
    if (!IsWithin(&hit, entity) && (!area || target != area)) return "it is covered by " + PathOf(hit);
    return target && !Touches::Current().IsMeant(target, at) ? "the tap before has only just uncovered it" : "";
}

}

// The function has to move Time().real on, because the loops below end by it.
Hand::Hand(Function<void()> frame, bool isShown) : _frame(std::move(frame)), _isShown(isShown) {}
Hand::~Hand() = default;

// ---- Waiting ----

void Hand::Wait(double seconds)
{
    // The small allowance is for rounding: Wait(1.0 / 60) at sixty frames a second shall last one
    // frame, not two. With 0 seconds no frame passes.
    for (const double end = Time().real + seconds - 1e-6; Time().real < end;) Frame();
}

Entity& Hand::WaitFor(std::string_view name, double seconds)
{
    // Looks before the first frame, so what is already there is returned at once, and 0 seconds
    // mean a single look.
    for (const double end = Time().real + seconds;; Frame()) {
        if (const auto found = World::Current().FindByName(name)) return *found;
        if (Time().real >= end)
            throw TimeoutException("there is no active object \"" + std::string(name) + "\"" + Where());
    }
}

void Hand::WaitUntilGone(std::string_view name, double seconds)
{
    for (const double end = Time().real + seconds; World::Current().FindByName(name); Frame()) {
        if (Time().real >= end) throw TimeoutException("\"" + std::string(name) + "\" is still there");
    }
}

void Hand::Expect(std::string_view text, std::string_view in, double seconds)
{
    for (const double end = Time().real + seconds;; Frame()) {
        const auto found = World::Current().FindByName(in);
        const auto label = found ? found->GetInChildren<Label>(false) : Ref<Label>();
        // Part of the label's text is enough.
        if (label && label->Text().find(text) != std::string::npos) return;
        if (Time().real < end) continue;
        // Judged by the last look: the thing missing, no label in it, or the wrong words.
        const auto fault = !found ? " isn't there" : !label ? " has no text" : " says \"" + label->Text() + "\"";
        throw TimeoutException("\"" + std::string(in) + "\"" + fault);
    }
}

// ---- Touching ----

Rect Hand::Reach(std::string_view name, double seconds)
{
    // Hands over the search and not its result, so that it is repeated in each frame and finds
    // what appears later.
    return Reach(name, [name] { return World::Current().FindAllByName(name); }, seconds);
}

// What opens or slides in is given half a second to come to rest. A player sees a thing before he taps it.
Rect Hand::Reach(std::string_view name, const Function<Things()>& find, double seconds)
{
    constexpr double timeToSee = 0.25;
    std::optional<Rect> last;
    double rest = 0, seen = 0;
    for (const double end = Time().real + seconds;; Frame()) {
        // Several may have the name: a dialog's button and that of the menu below it.
        std::string obstacle = "there is no such active object";
        std::optional<Rect> reached;
        const auto all = find();
        for (const auto& found : all) {
            const auto rectangle = found->Get<Rectangle>();
            const Rect area = rectangle ? rectangle->ScreenArea() : Rect();
            const std::string here = rectangle ? Obstacle(*found, area.Center()) : "it is nothing on the screen";
            // If none can be touched, the error speaks of the first one found, not of the last.
            if (found == all.front()) obstacle = here;
            if (!here.empty()) continue;
            reached = area;
            break;
        }
        if (reached) {
            // Both times are set once, when the thing can first be touched.
            if (!last) rest = Time().real + 0.5, seen = Time().real + timeToSee;
            // At rest means moved by less than a pixel since the last look, or half a second gone.
            // A still button is ready after a quarter of a second, and one that keeps drifting
            // after half a second.
            const bool isAtRest = last && (Distance(reached->Center(), last->Center()) < 1 || Time().real >= rest);
            if (isAtRest && Time().real >= seen) return *reached;
            last = reached;
            // Passes over the deadline below: a thing that became reachable just in time still
            // gets its moment to settle.
            continue;
        }
        if (Time().real >= end)
            throw TimeoutException("can't touch \"" + std::string(name) + "\": " + obstacle + Where());
    }
}

// A frame passes after the press and another after the release, so that the game sees the two
// apart and has answered the second before the caller goes on. Held for 0 seconds, a tap takes
// exactly these two frames.
void Hand::PressAt(Vector2 at, double heldSeconds)
{
    Input::Current().Press(Finger, at);
    Frame();
    Wait(heldSeconds);
    Input::Current().Release(Finger, at);
    Frame();
}

void Hand::Tap(std::string_view name, double seconds) { PressAt(Reach(name, seconds).Center(), 0); }

void Hand::Tap(const Ref<Entity>& thing)
{
    const auto name = thing ? thing->Name() : "what is gone";
    // The reference is tested at each look. If the entity is destroyed meanwhile, the list is
    // empty and Reach ends in a timeout instead of touching what is gone.
    PressAt(Reach(name, [thing] { return thing ? Things{thing} : Things(); }, Patience).Center(), 0);
}

// Neither waits for the thing to come to rest nor throws if it can't be touched. A failed try lets
// no frame pass, so a loop that repeats it has to wait by itself.
bool Hand::TryTap(std::string_view name)
{
    for (const auto& found : World::Current().FindAllByName(name)) {
        const auto area = found->Get<Rectangle>();
        if (!area || !Obstacle(*found, area->ScreenArea().Center()).empty()) continue;
        PressAt(area->ScreenArea().Center(), 0);
        return true;
    }
    return false;
}

void Hand::Hold(std::string_view name, double heldSeconds) { PressAt(Reach(name, Patience).Center(), heldSeconds); }

void Hand::Swipe(std::string_view direction, std::string_view on)
{
    // Up is positive y.
    static constexpr std::pair<std::string_view, Vector2> ways[] = {
        {"left", {-1, 0}}, {"right", {1, 0}}, {"up", {0, 1}}, {"down", {0, -1}}};
    const auto way = std::ranges::find(ways, direction, &std::pair<std::string_view, Vector2>::first);
    if (way == std::end(ways)) throw ArgumentException("no direction: \"" + std::string(direction) + "\"");
    const Vector2 screen = Display::Current().Pixels();
    const Rect area = on.empty() ? Rect{0, 0, screen.x, screen.y} : Reach(on, Patience);
    // A quick move over half of it, in eight frames.
    const Vector2 path = way->second * area.Size() * 0.5f, start = area.Center() - path * 0.5f;
    Input::Current().Press(Finger, start);
    // Moves in equal steps, centred on the area. To the left over one 400 pixels wide, it starts
    // 100 right of the middle, goes 25 a frame and ends 100 left of it.
    for (int i = 1; i <= 8; ++i) {
        Frame();
        Input::Current().Move(Finger, start + path * (static_cast<float>(i) / 8));
    }
    Input::Current().Release(Finger, start + path);
    Frame();
}

void Hand::Type(std::string_view text, std::string_view in)
{
    // The tap comes first, to give the field the input; the return key afterwards ends it.
    Tap(in);
    Input::Current().Type(std::string(text));
    Frame();
    Press("return");
}

void Hand::Press(std::string_view key)
{
    static constexpr std::pair<std::string_view, Key> keys[] = {
        {"escape", Key::Escape}, {"return", Key::Return}, {"backspace", Key::Backspace}};
    const auto known = std::ranges::find(keys, key, &std::pair<std::string_view, Key>::first);
    if (known == std::end(keys)) throw ArgumentException("no key: \"" + std::string(key) + "\"");
    Input::Current().PressKey(known->second);
    Frame();
}

// ---- Seeing ----

Screen& Hand::Screen()
{
    const auto pixels = Display::Current().Pixels();
    // Kept between pictures and made anew when the display's size has changed, so a reference from
    // an earlier call may then be stale.
    if (!_screen || _screen->Pixels() != pixels) {
        // Within Hand the bare name Screen means this method, hence the namespace before the
        // class.
        _screen = engine::Screen::InMemory(static_cast<int>(pixels.x), static_cast<int>(pixels.y));
    }
    return *_screen;
}

void Hand::Frame()
{
    const WorkWatch watch;
    _frame();
    if (_frameTimes) {
        // When nothing is shown, a drawing is added here, so that the measured time includes one.
        if (!_isShown) Look();
        _frameTimes->push_back({watch.Milliseconds(), Time().real, _isShown ? Own<FrameFigures>().Missed : 0});
    }
    // Stands after the measuring, so that saving a picture isn't counted in this frame's time.
    if (_film.empty() || Time().real < _nextPicture) return;
    _nextPicture = Time().real + _every;
    char number[16];
    // Film("out/a", 1) gives out/a-0001.png, out/a-0002.png and so on.
    std::snprintf(number, sizeof number, "-%04d.png", ++_pictures);
    Shoot(_film + number);
}

void Hand::Film(std::string path, double every)
{
    _film = std::move(path);
    _every = every;
    // With 0 the very next frame gives the first picture, and the numbers begin again at 1.
    _nextPicture = 0, _pictures = 0;
}

std::vector<Hand::FrameTime> Hand::FrameTimes()
{
    // The first call starts the measuring and returns nothing yet. Warming up and drawing once
    // beforehand keeps the cost of the first drawing out of the figures.
    if (!_frameTimes && !_isShown) {  // begins as a window does
        Screen::WarmUp();
        Look();
    }
    std::vector<FrameTime> none;
    // Returns the times since the last call and leaves an empty list, not an absent one, so Frame
    // goes on measuring.
    return std::exchange(_frameTimes, none).value_or(none);
}

void Hand::Shoot(const std::string& pngPath)
{
    const auto folder = std::filesystem::path(pngPath).parent_path();
    if (!folder.empty()) CreateFolder(folder);
    Display::Current().DrawTo(Screen().Begin(Color::Black));
    // Saved between Begin and End, while the screen still holds this drawing.
    Screen().SavePng(pngPath);
    Screen().End();
}

// Draws as Shoot does but keeps nothing: for the work of drawing, not for a picture.
void Hand::Look()
{
    Display::Current().DrawTo(Screen().Begin(Color::Black));
    Screen().End();
}

}
