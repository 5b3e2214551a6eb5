#pragma once

#include <vector>

#include "engine/core/geometry.h"
#include "engine/object/component.h"

namespace engine {

// Shakes the eye.
class ImpulseSource final : public Component {
public:
    float AmplitudeGain = 1;
    float FrequencyGain = 1;
    float Attack = 0;       // seconds until it has its full strength,
    float Sustain = 0.05f;  // how long it keeps that,
    float Decay = 0.2f;     // and until it is over

    void Fire(const Vector3& at, const Vector3& velocity) const;
    void Fire(const Vector3& velocity) const;  // where it is itself
};

// Makes the camera on its object feel them.
class ImpulseListener final : public Component {
public:
    float Gain = 1;
};

// Those that are on their way.
class Impulses {
public:
    static Impulses& Current();

    bool IgnoresTimeScale = false;

    void Add(const ImpulseSource& source, const Vector3& at, const Vector3& velocity);
    Vector3 ShakeAt(const Vector3& place) const;  // how far from its place the eye is thrown
    void Advance(float seconds);

private:
    struct One {
        Vector3 at, velocity;
        float frequency, attack, sustain, decay;
        float age = 0;
    };
    std::vector<One> _all;
};

}
