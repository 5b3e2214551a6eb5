#include "engine/app/engine.h"

#include "engine/app/frame_figures.h"
#include "engine/audio/mixer.h"
#include "engine/core/exception.h"
#include "engine/core/log.h"
#include "engine/core/stop_watch.h"
#include "engine/physics/physics.h"

namespace engine {

namespace {

Engine* current = nullptr;

// One that fails stops neither the others nor the loop.
void CallAll(const char* what, const std::vector<Function<void()>>& calls)
{
    for (std::size_t i = 0; i < calls.size(); ++i) {
        const auto call = calls[i];  // it may add another
        try {
            call();
        } catch (...) {
            LogError(what, std::current_exception());
        }
    }
}

}

Engine::Engine(EngineSettings settings) : _settings(std::move(settings)), _random(_settings.seed)
{
    TakeTurn();
    _world = std::make_unique<World>();
}

Engine::~Engine()
{
    _quit = true;
    auto* const before = current == this ? nullptr : current;
    TakeTurn();
    quitting.OnNext();
    _world.reset();
    while (!_own.empty()) {
        const auto last = std::move(_own.back());
        _own.pop_back();
        _places[last.place] = nullptr;
    }
    current = nullptr;
    UseRandom(nullptr);
    if (before) before->TakeTurn();
}

void Engine::TakeTurn()
{
    current = this;
    _ticker.MakeCurrent();
    if (_world) _world->MakeCurrent();
    UseRandom(&_random);
}

Engine::Turn::Turn(Engine& engine) : _before(current)
{
    if (current != &engine) engine.TakeTurn();
}

Engine::Turn::~Turn()
{
    if (_before && current != _before) _before->TakeTurn();
}

std::size_t Engine::NewPlace()
{
    static std::size_t count = 0;
    return count++;
}

Engine& Engine::Current()
{
    if (!current) throw InvalidOperationException("no engine runs");
    return *current;
}

bool Engine::IsRunning() { return current != nullptr; }

void Engine::Tick(double seconds)
{
    const WorkWatch watch;
    const Turn turn(*this);
    auto& physics = Own<Physics>();
    _ticker.BeginFrame(seconds);
    Mixer::Instance().Tick(static_cast<float>(seconds));
    _world->RunStarts();
    CallAll("input", _input);
    while (_ticker.NextPhysicsStep()) {
        physics.BeginStep();
        _world->Run(Hook::PhysicsStep);
        _ticker.PhysicsStep();
        physics.EndStep();
    }
    _ticker.EndPhysics();
    _world->Run(Hook::Update);
    _ticker.Update();
    _world->Run(Hook::LateUpdate);
    _ticker.LateUpdate();
    CallAll("layout", _layout);
    CallAll("drawing", _draw);
    _ticker.EndFrame();
    _world->Sweep();
    Own<FrameFigures>().TickMilliseconds = watch.Milliseconds();
}

}
