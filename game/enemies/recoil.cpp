/*
 * Adds a short, fading offset to the object's position after a blow, worked out from the blow's
 * age and force.
 */
#include "game/enemies/recoil.h"

#include <cmath>

#include "engine/rx/time.h"

namespace Orvane {

FIELDS(Recoil)

namespace {

constexpr float Shivers = 0.1f, Over = 0.8f;  // seconds

}

void Recoil::Take(float force)
{
    if (_force > force && _age < Over) return;  // a lesser one doesn't cut it short
    _force = force;
    _age = 0;
}

Vector3 Recoil::Way() const
{
    if (_age >= Over) return {};
    constexpr float aside = 0.16f, back = 2.6f, up = 0.7f, farthest = 0.09f, frequency = 95;
    if (_age < Shivers) return {_force * aside * std::cos(frequency * _age), 0, 0};
    // Starts at 0, peaks at _force when share is 1, 0.19 seconds after the blow, then fades.
    const float share = (_age - Shivers) / farthest, thrown = _force * share * std::exp(1 - share);
    return {0, up * thrown, back * thrown};
}

void Recoil::OnUpdate()
{
    if (_force <= 0) return;
    _age += Time().delta;
    const Vector3 way = Way();
    // Only the change is added, so other movement of the object is kept.
    Place().position = Place().position + way - _shown;
    _shown = way;
    if (_age >= Over) _force = 0;
}

}
