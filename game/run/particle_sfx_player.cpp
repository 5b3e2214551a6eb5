#include "game/run/particle_sfx_player.h"

#include "game/run/run_coordinator.h"
#include "game/sound/sound_player.h"

namespace Orvane {

FIELDS(ParticleSFXPlayer, SFXFileName, Particles, DelayTime)

void ParticleSFXPlayer::OnUpdate()
{
    if (!Particles) return;
    const float time = Particles->Time();
    if (time <= 0 || time < _beforeTime) _isPlaySFX = false;  // a new round; an effect that stands still begins none
    _beforeTime = time;
    if (_isPlaySFX || time <= 0 || time < DelayTime) return;

    _isPlaySFX = true;
    const auto run = RunCoordinator::TryInstance();
    if (run && run->IsShowBossStartUI().Value()) return;
    SoundPlayer::Instance().PlaySFX(SFXFileName);
}

}
