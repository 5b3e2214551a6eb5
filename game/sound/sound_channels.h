/*
 * Carries out the sound operations on three channels and leaves to a derived class how a sound is
 * loaded and started. The simple operations go straight to a channel; the others first count
 * holders of a loop, choose a player or put orders for music in sequence. A derived class supplies
 * the players, Load, TellMissing and PlayOn, and also PlayVoice, PlayTitleCall, GetSoundLength and
 * LoadAllAudios, which stay abstract here. It calls CreatePlayers after the content has set the
 * counts and volumes, and before the first sound.
 */
#pragma once

#include <optional>

#include "game/sound/i_sound_manager.h"
#include "game/sound/sound_channel.h"

namespace Orvane {

// What every sound manager does with its effects, music and voices, wherever the sounds come from.
class SoundChannels : public ISoundManager {
public:
    void PlaySFX(const std::string& audioName, float volumeRate = 1, float delay = 0, float pitch = 1,
                 bool isLoop = false, Callback callback = {}) override;
    void PlayLoopSFX(const std::string& audioName) override;
    void StopLoopSFX(const std::string& audioName) override;
    // After this, the next StopLoopSFX stops its loop, however many had asked for it.
    void ClearPlayingLoopSFXList() override { _playingLoopSFXList.clear(); }
    void ChangeBaseSFXVolume(float volume) override { _SFX.ChangeBaseVolume(volume); }
    bool IsPlayingSFX() override { return _SFX.IsPlaying(); }
    // A sound that still loads doesn't count, which is why PlayLoopSFX looks at the requests too.
    bool IsPlayingSFX(const std::string& audioName) override { return _SFX.IsPlaying(audioName); }
    void StopSFX() override;
    void StopSFX(const std::string& audioName) override;

    void PlayBGM(const std::string& audioName, float volumeRate = 1, float delay = 0, float pitch = 1,
                 bool isLoop = true, bool allowsDuplicate = false, Callback callback = {}) override;
    // Not a plain call to the channel like the other two, because it also has to end the lowered
    // state of a jingle.
    void ChangeBaseBGMVolume(float volume) override;
    bool IsPlayingBGM() override { return _BGM.IsPlaying(); }
    bool IsPlayingBGM(const std::string& audioName) override { return _BGM.IsPlaying(audioName); }
    void StopBGM() override { _BGM.Stop(); }
    void StopBGM(const std::string& audioName) override { _BGM.Stop(audioName); }
    void PauseBGM(const std::string& audioName) override { _BGM.Pause(audioName); }
    void SwitchFadeOutInBGM(const std::string& audioName, float fadeOutDuration = 1, float fadeInDuration = 1,
                            float volumeRate = 1, float delay = 0, float pitch = 1, bool isLoop = true,
                            Callback callback = {}) override;
    void CrossFadeBGM(const std::string& audioName, float fadeDuration = 1, float volumeRate = 1, float delay = 0,
                      float pitch = 1, bool isLoop = true, Callback callback = {}) override;
    void ChangeBackVolumeAfterStrenghten() override;

    void ChangeBaseVoiceVolume(float volume) override { _voice.ChangeBaseVolume(volume); }
    bool IsPlayingVoice() override { return _voice.IsPlaying(); }
    bool IsPlayingVoice(const std::string& audioName) override { return _voice.IsPlaying(audioName); }
    void StopVoice() override { _voice.Stop(); }
    void StopVoice(const std::string& audioName) override { _voice.Stop(audioName); }
    void PauseVoice(const std::string& audioName) override { _voice.Pause(audioName); }
    void PauseVoice() override { _voice.Pause(); }
    void UnPauseVoice(const std::string& audioName) override { _voice.UnPause(audioName); }
    void UnPauseVoice() override { _voice.UnPause(); }
    void FadeOutVoice(float duration = 1, Callback callback = {}) override { _voice.Fade(duration, 1, 0, callback); }
    void FadeOutVoice(const std::string& audioName, float duration = 1, Callback callback = {}) override
    {
        _voice.Fade(audioName, duration, 1, 0, callback);
    }
    // The fade begins at 0, so a voice that is being heard drops to silence first and then rises.
    void FadeInVoice(float duration = 1, Callback callback = {}) override { _voice.Fade(duration, 0, 1, callback); }
    void FadeInVoice(const std::string& audioName, float duration = 1, Callback callback = {}) override
    {
        _voice.Fade(audioName, duration, 0, 1, callback);
    }

    void Stop() override;
    void Pause() override;
    void UnPause() override;
    void FadeOut(float duration = 0.5f) override;

    void PlayStrengthenJingle(const std::string& audioName, float rate = 0.25f) override;
    void PlayLevelStrengthenJingle(const std::string& audioName, float rate = 0.25f) override;

    // Music that begins when the one before has faded out, and music that fades in at once in place of all other.
    // Called by nobody yet.
    void SwitchFadeOutBGM(const std::string& audioName, float fadeOutDuration = 1, float volumeRate = 1,
                          float delay = 0, float pitch = 1, bool isLoop = true, Callback callback = {});
    void SwitchFadeInBGM(const std::string& audioName, float fadeInDuration = 1, float volumeRate = 1, float delay = 0,
                         float pitch = 1, bool isLoop = true, Callback callback = {});

    Stream<Unit> LoadAudios(const std::vector<std::string>& seAddresses,
                            const std::vector<std::string>& bgmAddresses) override;

    // To pause, resume or fade one kind of sound alone.
    SoundChannel& SFX() { return _SFX; }
    // Change the music's volume through ChangeBaseBGMVolume instead. While a jingle has it
    // lowered, a change made here is overwritten by ChangeBackVolumeAfterStrenghten.
    SoundChannel& BGM() { return _BGM; }
    SoundChannel& Voice() { return _voice; }

    // Set by content.
    int PlayBGMNum = 3;
    // The three volumes are read once, by CreatePlayers; changing them later has no effect on the
    // channels.
    float BaseBGMVolume = 1;
    // With 20 players and no loops, the 21st effect comes round to the first player, whether or
    // not that has finished.
    int PlaySFXNum = 20;
    float BaseSFXVolume = 1;
    int PlayVoiceNum = 10;
    float BaseVoiceVolume = 1;
    bool ShouldAdjustVolumeRate = true;  // softens an effect that is repeated within a tenth of a second

protected:
    // Callers fill the first five fields by position, so their order must stay and new fields
    // belong at the end.
    struct PlaySettings {
        float volumeRate = 1;
        float delay = 0;
        float pitch = 1;
        // Jingles rely on this default, unlike PlayBGM, which loops unless told otherwise.
        bool isLoop = false;
        Callback callback;
        bool isOverLoweredMusic = false;  // as loud as the music was before it stepped back
    };

    virtual std::unique_ptr<AudioPlayer> NewPlayer() = 0;
    virtual std::unique_ptr<AudioPlayer> NewVoicePlayer() { return NewPlayer(); }
    // Has to answer even when there is nothing to play. Without an answer the request stays
    // listed, and PlayLoopSFX would take the sound to be on its way.
    virtual Stream<bool> Load(const std::string& audioName) = 0;  // whether there is something to play
    virtual void TellMissing(const std::string& audioName, const std::string& kind) = 0;
    // The base volume is passed separately because a jingle may get another level than its channel
    // has.
    virtual void PlayOn(AudioPlayer& player, const std::string& audioName, float baseVolume,
                        const PlaySettings& settings) = 0;

    // For one call only, since a second would add more players to those already there.
    void CreatePlayers();
    void DisposePlayers();
    AudioPlayer& GetNextPlayer(const SoundChannel& channel, std::size_t& next);  // in turn, around those that loop
    // A result of 0 tells PlaySFX not to play the effect at all.
    float AdjustVolumeRate(float volumeRate, const std::string& audioName) const;

    SoundChannel _SFX, _BGM, _voice;

private:
    struct MusicFade {
        float duration = 0;
        Callback callback;
    };
    // Without duplicates, earlier requests are withdrawn at once and older players stop when this
    // piece has loaded.
    void RequestBGM(const std::string& audioName, PlaySettings settings, bool allowsDuplicate,
                    std::optional<MusicFade> fadeIn = {});
    AudioPlayer& GetNextBGMPlayer() const;
    // `next` learns whether anything faded, and isn't called if another order for music comes
    // first.
    void AfterFadeOut(float duration, Function<void(bool)> next);
    void LowerBGM(float rate);

    // May stand one past the last player; GetNextPlayer goes back to 0 on its next use.
    std::size_t _nextSFXPlayerNo = 0;
    // One entry for each holder after the first, so a name can be here several times.
    std::vector<std::string> _playingLoopSFXList;
    std::optional<float> _defaultVolume;  // of the music, while it is lowered
    int _musicOrders = 0;                 // a later order for other music overrules a switch that still fades out
};

}
