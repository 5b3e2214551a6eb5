#include "engine/app/engine.h"

#include "engine/audio/mixer.h"
#include "engine/core/exception.h"
#include "engine/core/random.h"

namespace engine {

namespace {

Engine* current = nullptr;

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
    _ticker.BeginFrame(seconds);
    Mixer::Instance().Tick(static_cast<float>(seconds));
    _world->RunStarts();
    for (std::size_t i = 0; i < _input.size(); ++i) _input[i]();
    while (_ticker.NextPhysicsStep()) {
        _world->Run(Hook::PhysicsStep);
        _ticker.PhysicsStep();
    }
    _ticker.EndPhysics();
    _world->RunStarts();
    _world->Run(Hook::Update);
    _ticker.Update();
    _world->Run(Hook::LateUpdate);
    _ticker.LateUpdate();
    for (std::size_t i = 0; i < _layout.size(); ++i) _layout[i]();
    for (std::size_t i = 0; i < _draw.size(); ++i) _draw[i]();
    _ticker.EndFrame();
    _world->Sweep();
}

}
