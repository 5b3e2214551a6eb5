#include "engine/app/engine.h"

#include "engine/audio/mixer.h"
#include "engine/core/exception.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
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

Engine::Engine(EngineSettings settings) : _settings(std::move(settings))
{
    if (current) throw InvalidOperationException("an engine is running already");
    current = this;
    SharedRandom() = RandomSource(_settings.seed);
    _world = std::make_unique<World>();
}

Engine::~Engine()
{
    _quit = true;
    quitting.OnNext();
    _world.reset();
    while (!_own.empty()) {
        const auto last = std::move(_own.back());
        _own.pop_back();
    }
    current = nullptr;
}

Engine& Engine::Current()
{
    if (!current) throw InvalidOperationException("no engine runs");
    return *current;
}

bool Engine::IsRunning() { return current != nullptr; }

void* Engine::FindOwn(std::type_index type) const
{
    for (const auto& owned : _own) {
        if (owned.type == type) return owned.one.get();
    }
    return nullptr;
}

void Engine::Tick(double seconds)
{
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
}

}
