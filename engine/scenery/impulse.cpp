#include "engine/scenery/impulse.h"

#include <algorithm>
#include <cmath>

#include "engine/app/engine.h"

namespace engine {

FIELDS(ImpulseSource, AmplitudeGain, FrequencyGain, Attack, Sustain, Decay)
FIELDS(ImpulseListener, Gain)

namespace {

constexpr float SwingsPerSecond = 9;
constexpr float HalfStrengthAt = 40;  // away from it

}

void ImpulseSource::Fire(const Vector3& at, const Vector3& velocity) const
{
    Impulses::Current().Add(*this, at, velocity);
}
void ImpulseSource::Fire(const Vector3& velocity) const { Fire(Place().WorldPosition(), velocity); }

Impulses& Impulses::Current() { return Own<Impulses>(); }

void Impulses::Add(const ImpulseSource& source, const Vector3& at, const Vector3& velocity)
{
    if (source.AmplitudeGain == 0) return;
    _all.push_back({.at = at,
                    .velocity = velocity * source.AmplitudeGain,
                    .frequency = SwingsPerSecond * source.FrequencyGain,
                    .attack = source.Attack,
                    .sustain = std::max(0.0f, source.Sustain),
                    .decay = source.Decay});
}

Vector3 Impulses::ShakeAt(const Vector3& place) const
{
    Vector3 sum;
    for (const auto& one : _all) {
        float strength = 1;
        if (one.age < one.attack) strength = one.age / one.attack;
        const float fading = one.age - one.attack - one.sustain;
        if (fading > 0) strength = 1 - fading / one.decay;
        strength /= 1 + Distance(place, one.at) / HalfStrengthAt;
        sum += one.velocity * (strength * std::sin(6.2831853f * one.frequency * one.age));
    }
    return sum;
}

void Impulses::Advance(float seconds)
{
    for (auto& one : _all) one.age += seconds;
    std::erase_if(_all, [](const One& one) { return one.age >= one.attack + one.sustain + one.decay; });
}

}
