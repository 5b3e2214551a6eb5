#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/core/function.h"
#include "engine/object/world.h"
#include "engine/rx/time.h"

namespace engine {

struct EngineSettings {
    std::string content = "content";  // the folder of everything that artists and designers make
    std::string data;                 // where preferences and downloads lie; empty keeps them in memory
    std::uint64_t seed = 1;
    std::string version = "1.0.0";  // of the application
};

// The loop, and what lives as long as it. One runs at a time; what was process-wide begins anew with the next.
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
        if (void* found = FindOwn(typeid(T))) return *static_cast<T*>(found);
        auto made = std::make_shared<T>();
        T& one = *made;
        _own.push_back({typeid(T), std::move(made)});
        return one;
    }

private:
    struct Owned {
        std::type_index type;
        std::shared_ptr<void> one;
    };
    void* FindOwn(std::type_index type) const;

    EngineSettings _settings;
    Ticker _ticker;
    std::vector<Owned> _own;
    std::unique_ptr<World> _world;
    std::vector<Function<void()>> _input;
    std::vector<Function<void()>> _layout;
    std::vector<Function<void()>> _draw;
    bool _quit = false;
};

template<class T> T& Own() { return Engine::Current().Own<T>(); }

}
