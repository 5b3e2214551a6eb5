#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "engine/audio/mixer.h"

namespace engine {

class SoundBank;

enum class SourceStatus { Stopped, Preparing, Playing, Ended, Error };

// Plays one cue of a bank at a time.
class SoundSource {
public:
    SoundSource();
    ~SoundSource();
    SoundSource(const SoundSource&) = delete;
    SoundSource& operator=(const SoundSource&) = delete;

    void SetBank(std::shared_ptr<SoundBank> bank) { _bank = std::move(bank); }
    void SetVolume(float volume);
    void SetPitch(float pitch);  // speed and height: 1 as recorded, 2 an octave up. What isn't above 0 counts as 1
    void SetLoop(bool loop);
    bool IsLoop() const { return _voice.loop; }

    void Play(std::string_view cue);  // prepares until the bank is loaded; an unknown cue is an error
    void Play(Sound sound);
    void Stop();  // stopped at once
    void Pause(bool paused);

    SourceStatus Status() const;
    std::int64_t Milliseconds() const;  // played since the start, without pauses

private:
    friend class Mixer;

    void Prepare();  // starts what waited for its bank

    std::shared_ptr<SoundBank> _bank;
    std::string _cue;
    SourceStatus _status = SourceStatus::Stopped;
    Mixer::Voice _voice;
};

}
