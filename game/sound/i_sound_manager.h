#pragma once

#include <string>
#include <vector>

#include "engine/core/function.h"
#include "engine/rx/stream.h"
#include "framework/names.h"

namespace Orvane {

// Every sound of the game by its name, on three channels: effects (SFX), music and jingles (BGM), voices. Volumes and
// rates: 1 is full or unchanged, 0 silent; times are in seconds. An end callback runs when the sound ends by itself or
// by a fade to silence, not when it is stopped; a fade's callback runs once for each sound that took part.
class ISoundManager {
public:
    using Callback = Function<void()>;
    virtual ~ISoundManager() = default;

    virtual void PlaySFX(const std::string& audioName, float volumeRate = 1, float delay = 0, float pitch = 1,
                         bool isLoop = false, Callback callback = {}) = 0;
    virtual void PlayLoopSFX(const std::string& audioName) = 0;  // once, however many hold it
    virtual void StopLoopSFX(const std::string& audioName) = 0;  // when the last holder lets go
    virtual void ClearPlayingLoopSFXList() = 0;                  // forgets the holders; nothing stops
    virtual void ChangeBaseSFXVolume(float volume) = 0;
    virtual bool IsPlayingSFX() = 0;
    virtual bool IsPlayingSFX(const std::string& audioName) = 0;
    virtual void StopSFX() = 0;
    virtual void StopSFX(const std::string& audioName) = 0;

    virtual void PlayBGM(const std::string& audioName, float volumeRate = 1, float delay = 0, float pitch = 1,
                         bool isLoop = true, bool allowsDuplicate = false, Callback callback = {}) = 0;
    virtual void ChangeBaseBGMVolume(float volume) = 0;
    virtual bool IsPlayingBGM() = 0;
    virtual bool IsPlayingBGM(const std::string& audioName) = 0;
    virtual void StopBGM() = 0;
    virtual void StopBGM(const std::string& audioName) = 0;
    virtual void PauseBGM(const std::string& audioName) = 0;
    virtual void SwitchFadeOutInBGM(const std::string& audioName, float fadeOutDuration = 1, float fadeInDuration = 1,
                                    float volumeRate = 1, float delay = 0, float pitch = 1, bool isLoop = true,
                                    Callback callback = {}) = 0;
    virtual void CrossFadeBGM(const std::string& audioName, float fadeDuration = 1, float volumeRate = 1,
                              float delay = 0, float pitch = 1, bool isLoop = true, Callback callback = {}) = 0;
    virtual void ChangeBackVolumeAfterStrenghten() = 0;

    virtual void PlayVoice(const std::string& audioName, const std::string& characterID, float volumeRate = 1,
                           float delay = 0, float pitch = 1, bool isLoop = false, Callback callback = {}) = 0;
    virtual void PlayTitleCall() = 0;
    virtual void ChangeBaseVoiceVolume(float volume) = 0;
    virtual bool IsPlayingVoice() = 0;
    virtual bool IsPlayingVoice(const std::string& audioName) = 0;
    virtual void StopVoice() = 0;
    virtual void StopVoice(const std::string& audioName) = 0;
    virtual void PauseVoice(const std::string& audioName) = 0;
    virtual void PauseVoice() = 0;
    virtual void UnPauseVoice(const std::string& audioName) = 0;
    virtual void UnPauseVoice() = 0;
    virtual void FadeOutVoice(float duration = 1, Callback callback = {}) = 0;
    virtual void FadeOutVoice(const std::string& audioName, float duration = 1, Callback callback = {}) = 0;
    virtual void FadeInVoice(float duration = 1, Callback callback = {}) = 0;
    virtual void FadeInVoice(const std::string& audioName, float duration = 1, Callback callback = {}) = 0;

    // Effects and music together; voices go on.
    virtual void Stop() = 0;
    virtual void Pause() = 0;
    virtual void UnPause() = 0;
    virtual void FadeOut(float duration = 0.5f) = 0;

    // Music steps back to `rate` of its volume for a jingle or an effect, until ChangeBackVolumeAfterStrenghten.
    virtual void PlayStrengthenJingle(const std::string& audioName, float rate = 0.25f) = 0;
    virtual void PlayLevelStrengthenJingle(const std::string& audioName, float rate = 0.25f) = 0;
    virtual float GetSoundLength(const std::string& audioName) = 0;  // 0 while it isn't loaded
    virtual Stream<Unit> LoadAllAudios() = 0;

    // A sound that nobody has asked for yet begins some frames late, so a loader asks for those of its scene.
    virtual Stream<Unit> LoadAudios(const std::vector<std::string>& seAddresses,
                                    const std::vector<std::string>& bgmAddresses) = 0;
};

}
