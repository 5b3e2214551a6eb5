/*
 * Puts the Cue sound manager behind SoundPlayer when it is created.
 */
#include "game/sound/sound_player.h"

#include "game/sound/cue/sound_manager.h"

namespace Orvane {

FIELDS(SoundPlayer)

void SoundPlayer::OnCreate()
{
    DontDestroy();
    _soundManager = &Cue::SoundManager::Instance();
}

}
