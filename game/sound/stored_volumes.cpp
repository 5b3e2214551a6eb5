/*
 * Sets the three base volumes from the device's stored settings, writing first values where none
 * are stored.
 */
#include "game/sound/stored_volumes.h"

#include "framework/prefs/player_prefs.h"
#include "game/sound/sound_player.h"

namespace Orvane::StoredVolumes {

namespace Prefs = PlayerPrefsStaticInstance;

namespace {

constexpr float full = 10;

// The base volume, from 0 to 1.
float Read(const char* volumeKey, const char* toggleKey, float atFirst)
{
    if (!Prefs::HasKey(volumeKey)) {
        Prefs::SetFloat(volumeKey, atFirst);
        Prefs::SetBool(toggleKey, true);
    }
    // A stored 4 gives 4 / 10 = 0.4. Switched off, it gives 0, but the 4 stays stored.
    return Prefs::GetBool(toggleKey) ? Prefs::GetFloat(volumeKey) / full : 0;
}

}

void Apply()
{
    auto& sounds = SoundPlayer::Instance();
    sounds.ChangeBaseBGMVolume(Read(BGM_Volume, BGM_Toggle, 4));
    sounds.ChangeBaseSFXVolume(Read(SFX_Volume, SFX_Toggle, 4));
    sounds.ChangeBaseVoiceVolume(Read(VOICE_Volume, VOICE_Toggle, full));
}

}
