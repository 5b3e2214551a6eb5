/*
 * Checks a request for a cue, stops what the player is doing, and passes the cue on to the shared
 * Begin.
 */
#include "game/sound/cue/audio_player.h"

#include "engine/core/log.h"

namespace Orvane::Cue {

void AudioPlayer::Play(const std::shared_ptr<SoundBank>& acbAsset, const std::string& cueName, float baseVolume,
                       float volumeRate, float delay, float pitch, bool isLoop, Callback callback)
{
    // Comes before Stop(), so a request without a bank leaves the current sound running.
    if (!acbAsset) return LogWarning(cueName + "という名前のSoundがありません");
    if (CurrentState() != State::Wait) Stop();
    if (_audioSource.Status() != SourceStatus::Stopped) {
        return LogWarning("前回の再生が完全に停止していない為" + cueName + "という名前のSoundが再生出来ませんでした");
    }
    if (cueName != acbAsset->Name()) {
        LogError("[SOUNDKIT] キューシート名とキュー名が違う  キューシート名:" + acbAsset->Name() +
                 "  キュー名:" + cueName);
    }
    // Set before Begin, because StartSource gives the source just a cue name to play.
    _audioSource.SetBank(acbAsset);
    Begin(cueName, baseVolume, volumeRate, delay, pitch, isLoop, std::move(callback));
}

void VoicePlayer::Play(const std::shared_ptr<SoundBank>& acbAsset, const std::string& cueName,
                       const std::string& characterID, float baseVolume, float volumeRate, float delay, float pitch,
                       bool isLoop, Callback callback)
{
    // Noted before the base call, so it changes even when that call returns early.
    _characterID = characterID;
    AudioPlayer::Play(acbAsset, cueName, baseVolume, volumeRate, delay, pitch, isLoop, std::move(callback));
}

}
