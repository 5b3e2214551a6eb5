/*
 * Passes calls with their arguments unchanged to the sound manager that OnCreate sets, so none may
 * come before that.
 */
#pragma once

#include "framework/app/unique_component.h"
#include "game/sound/i_sound_manager.h"

namespace Orvane {

// Where the game asks for its sounds: SoundPlayer::Instance().PlaySFX("se_menu_tap_ok"). ISoundManager says what each
// operation takes and does.
class SoundPlayer : public UniqueComponent<SoundPlayer> {
public:
// One template serves all overloads of a name, such as StopSFX with and without a sound. Arguments
// left out are filled in by ISoundManager's defaults. A bare braced list can't be deduced here, so
// LoadAudios needs vectors with their type written out.
#define FORWARD(Operation)                                              \
    template<class... A> auto Operation(A&&... arguments)               \
    {                                                                   \
        return _soundManager->Operation(std::forward<A>(arguments)...); \
    }
    FORWARD(PlaySFX)
    FORWARD(PlayLoopSFX)
    FORWARD(StopLoopSFX)
    FORWARD(ClearPlayingLoopSFXList)
    FORWARD(ChangeBaseSFXVolume)
    FORWARD(IsPlayingSFX)
    FORWARD(StopSFX)
    FORWARD(PlayBGM)
    FORWARD(ChangeBaseBGMVolume)
    FORWARD(IsPlayingBGM)
    FORWARD(StopBGM)
    FORWARD(PauseBGM)
    FORWARD(SwitchFadeOutInBGM)
    FORWARD(CrossFadeBGM)
    FORWARD(ChangeBackVolumeAfterStrenghten)
    FORWARD(PlayVoice)
    FORWARD(PlayTitleCall)
    FORWARD(ChangeBaseVoiceVolume)
    FORWARD(IsPlayingVoice)
    FORWARD(StopVoice)
    FORWARD(PauseVoice)
    FORWARD(UnPauseVoice)
    FORWARD(FadeOutVoice)
    FORWARD(FadeInVoice)
    FORWARD(Stop)
    FORWARD(Pause)
    FORWARD(UnPause)
    FORWARD(FadeOut)
    FORWARD(PlayStrengthenJingle)
    FORWARD(PlayLevelStrengthenJingle)
    FORWARD(GetSoundLength)
    FORWARD(LoadAllAudios)
    FORWARD(LoadAudios)
#undef FORWARD

protected:
    void OnCreate() override;

private:
    // Kept as the interface, so its default arguments apply.
    Ref<ISoundManager> _soundManager;
};

}
