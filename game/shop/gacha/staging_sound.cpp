/*
 * Forwards the name that a PlaySound event carries to the shared SoundPlayer.
 */
#include "game/shop/gacha/staging_sound.h"

#include "game/sound/sound_player.h"

namespace Orvane {

FIELDS(StagingSound)
EVENTS(StagingSound, PlaySound)

void StagingSound::PlaySound(const std::string& name) { SoundPlayer::Instance().PlaySFX(name); }

}
