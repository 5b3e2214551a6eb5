#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/function.h"
#include "engine/core/random.h"
#include "engine/object/world.h"
#include "engine/rx/time.h"

namespace engine {

struct EngineSettings {
    std::string content = "content";  // the folder of everything that artists and designers make
    std::string data;                 // where preferences and downloads lie; empty keeps them in memory
    std::uint64_t seed = 1;
    std::string version = "1.0.0";  // of the application
};

// The loop, and what lives as long as it; what was process-wide begins anew with the next. A process may hold several,
// the members of a room in a test for instance: Current() is the one that ticks, or else the one whose Turn it is, or
// else the youngest.
//
// A frame: input, physics steps, update, ticks and timers, late update, layout, drawing, end-of-frame waits, removals.
class Engine {
public:
    explicit Engine(EngineSettings settings = {});
    ~Engine();
    Engine(const Engine&) = delete;
    Engine& operator=(const Engine&) = delete;

    static Engine& Current();
    static bool IsRunning();

    const EngineSettings& Settings() const { return _settings; }
    void Tick(double seconds);

    // Until its end, everything that is called belongs to this engine. Tick takes the turn by itself.
    class Turn {
    public:
        explicit Turn(Engine& engine);
        ~Turn();
        Turn(const Turn&) = delete;
        Turn& operator=(const Turn&) = delete;

    private:
        Engine* _before;
    };

    // Who hands on input, lays out and draws joins here. They are called in this order.
    void AtInput(Function<void()> call) { _input.push_back(std::move(call)); }
    void AtLayout(Function<void()> call) { _layout.push_back(std::move(call)); }
    void AtDraw(Function<void()> call) { _draw.push_back(std::move(call)); }

    // The application's own events, from the window or a test.
    Subject<bool> focusChanged;
    Subject<bool> pauseChanged;
    Subject<Unit> quitting;
    void Quit() { _quit = true; }
    bool HasQuit() const { return _quit; }

    // The one T of this run: made at the first call, ended with the engine, the youngest first. For caches, clocks and
    // whatever else would be a static.
    template<class T> T& Own()
    {
        static const std::size_t place = NewPlace();
        if (place < _places.size() && _places[place]) return *static_cast<T*>(_places[place]);
        auto made = std::make_shared<T>();
        T& one = *made;
        if (place >= _places.size()) _places.resize(place + 1);
        _places[place] = &one;
        _own.push_back({place, std::move(made)});
        return one;
    }

private:
    struct Owned {
        std::size_t place;
        std::shared_ptr<void> one;
    };
    static std::size_t NewPlace();  // each type has its own, the same in all engines
    void TakeTurn();

    EngineSettings _settings;
    Ticker _ticker;
    RandomSource _random;
    std::vector<Owned> _own;     // in the order in which they were made
    std::vector<void*> _places;  // the same by the places of their types
    std::unique_ptr<World> _world;
    std::vector<Function<void()>> _input;
    std::vector<Function<void()>> _layout;
    std::vector<Function<void()>> _draw;
    bool _quit = false;
};

template<class T> T& Own() { return Engine::Current().Own<T>(); }

}
