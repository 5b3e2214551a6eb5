#pragma once

#include <memory>

#include "engine/audio/sound_bank.h"
#include "game/sound/audio_player.h"

namespace Orvane::Cue {

// Plays one cue of a bank at a time.
class AudioPlayer : public Orvane::AudioPlayer {
public:
    void Play(const std::shared_ptr<SoundBank>& acbAsset, const std::string& cueName, float baseVolume,
              float volumeRate, float delay, float pitch, bool isLoop, Callback callback = {});

private:
    void StartSource() override { _audioSource.Play(CurrentAudioName()); }
};

// Remembers besides who spoke on it last, so that a character's new line cuts the one before.
class VoicePlayer : public AudioPlayer {
public:
    void Play(const std::shared_ptr<SoundBank>& acbAsset, const std::string& cueName, const std::string& characterID,
              float baseVolume, float volumeRate, float delay, float pitch, bool isLoop, Callback callback = {});

    const std::string& CharacterID() const { return _characterID; }
    bool IsWait() const { return CurrentState() == State::Wait; }

private:
    std::string _characterID;
};

}
