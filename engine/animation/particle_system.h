#pragma once

#include "engine/object/entity.h"

namespace engine {

// The clock of a particle effect: it runs from 0 to the effect's duration, again and again if it loops.
class ParticleSystem final : public Component {
public:
    void Play();  // from the beginning
    void Stop() { _isPlaying = false; }
    bool IsPlaying() const { return _isPlaying; }
    float Time() const { return _time; }  // in the present round

    float Duration = 1;
    bool Loop = false;

private:
    void OnEnable() override { Play(); }
    void OnUpdate() override;

    float _time = 0;
    bool _isPlaying = false;
};

}
