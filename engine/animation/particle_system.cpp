#include "engine/animation/particle_system.h"

#include <algorithm>
#include <cmath>

#include "engine/rx/time.h"

namespace engine {

FIELDS(ParticleSystem, Duration, Loop)

void ParticleSystem::Play()
{
    _time = 0;
    _isPlaying = true;
}

void ParticleSystem::OnUpdate()
{
    if (!_isPlaying) return;
    _time += engine::Time().delta;
    if (_time < Duration) return;
    _isPlaying = Loop;
    _time = Loop && Duration > 0 ? std::fmod(_time, Duration) : std::max(Duration, 0.0f);
}

}
