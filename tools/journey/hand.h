#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/input/input.h"
#include "engine/object/entity.h"

namespace engine {
class Rectangle;
class Screen;
}

namespace tools {

// Somebody who plays without eyes: finds things by their names and touches them, on the same road as a finger on the
// glass. NAME is an object's name or a path of names with / between, each anywhere below the one before.
//
// Everything here waits until it can be done, and throws a TimeoutException that tells what was in the way.
class Hand {
public:
    // `frame` runs the game on by one frame, and may show it.
    explicit Hand(engine::Function<void()> frame, bool isShown = false);
    ~Hand();

    static constexpr double Patience = 10;  // seconds on the game's real clock

    void Wait(double seconds);
    engine::Entity& WaitFor(std::string_view name, double seconds = Patience);
    void WaitUntilGone(std::string_view name, double seconds = Patience);

    void Tap(std::string_view name, double seconds = Patience);
    void Tap(const engine::Ref<engine::Entity>& thing);  // one of many with the same name
    bool TryTap(std::string_view name);                  // at once, if it can be touched
    void Hold(std::string_view name, double heldSeconds);
    void Swipe(std::string_view direction, std::string_view on = {});  // left, right, up, down
    void Type(std::string_view text, std::string_view in);
    void Press(std::string_view key);
    void Expect(std::string_view text, std::string_view in, double seconds = Patience);  // the label contains it

    void Shoot(const std::string& pngPath);  // a picture of the screen as it is
    void Look();                             // draws it all the same, but keeps no picture
    // From now on one every so many seconds, whatever else is done: PATH-0001.png and so on. An empty path ends it.
    void Film(std::string path, double every);

    // Of all frames since the last call. From the first call on each is drawn.
    struct FrameTime {
        double milliseconds;  // of the processor
        double at;            // seconds on the game's real clock
        int missed;           // so many before it showed nothing new
    };
    std::vector<FrameTime> FrameTimes();

private:
    using Things = std::vector<engine::Ref<engine::Entity>>;
    void Frame();
    engine::Rect Reach(std::string_view name, double seconds);  // where it is on the screen
    engine::Rect Reach(std::string_view name, const engine::Function<Things()>& find, double seconds);
    void PressAt(engine::Vector2 at, double heldSeconds);

    engine::Screen& Screen();

    engine::Function<void()> _frame;
    bool _isShown;
    std::optional<std::vector<FrameTime>> _frameTimes;
    std::unique_ptr<engine::Screen> _screen;
    std::string _film;
    double _every = 0, _nextPicture = 0;
    int _pictures = 0;
};

}
