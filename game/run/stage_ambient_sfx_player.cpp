#include "game/run/stage_ambient_sfx_player.h"

#include "game/run/run_coordinator.h"
#include "game/sound/sound_player.h"

namespace Orvane {

FIELDS(StageAmbientSFXPlayer, SFXFileName, IsLoop, IsStop)

bool StageAmbientSFXPlayer::IsInGame() const { return Self().Scene() && Self().Scene()->Name() == "InGame"; }

void StageAmbientSFXPlayer::PlaySFX()
{
    if (!IsInGame()) return;
    if (IsLoop) {
        SoundPlayer::Instance().PlayLoopSFX(SFXFileName);
    } else {
        SoundPlayer::Instance().PlaySFX(SFXFileName);
    }
}

void StageAmbientSFXPlayer::OnStart()
{
    PlaySFX();
    const auto run = RunCoordinator::TryInstance();
    if (!run) return;
    // The boss's announcement silences everything; the ambience comes back after it.
    _Disposable = run->IsShowBossStartUI().Changes().IsFalse().Subscribe([this](bool) { PlaySFX(); });
    _Disposable.AddTo(this);
}

void StageAmbientSFXPlayer::OnDisable()
{
    const auto sounds = SoundPlayer::TryInstance();
    if (IsStop && sounds) {
        if (IsLoop) {
            sounds->StopLoopSFX(SFXFileName);
        } else {
            sounds->StopSFX(SFXFileName);
        }
    }
    _Disposable.Dispose();
}

void StageAmbientSFXPlayer::OnDestroy()
{
    if (const auto sounds = SoundPlayer::TryInstance()) sounds->StopSFX(SFXFileName);
}

}
