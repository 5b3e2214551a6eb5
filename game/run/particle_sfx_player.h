#pragma once

#include "engine/animation/particle_system.h"
#include "framework/app/behaviour.h"

namespace Orvane {

// Plays a sound once in every round of a particle effect, a set time after the round has begun.
class ParticleSFXPlayer : public BrindleBehaviour {
protected:
    void OnUpdate() override;

private:
    std::string SFXFileName;
    Ref<ParticleSystem> Particles;
    float DelayTime = 0;

    bool _isPlaySFX = false;  // done for this round
    float _beforeTime = 0;
};

}
