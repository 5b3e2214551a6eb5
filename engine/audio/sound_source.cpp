/*
 * Lets the game's thread control one voice of the mixer. Play with a cue waits until the bank has
 * stopped loading, and the mixer's tick asks again through Prepare; Play with a sound fills the
 * voice at once. The status holds what was asked for, while the voice may run out during
 * rendering, so Status looks at both. The mixer knows a source by its address, so it must not move
 * while it lives.
 */
#include "engine/audio/sound_source.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/sound_bank.h"

namespace engine {

namespace {

Mixer& TheMixer() { return Mixer::Instance(); }

}

SoundSource::SoundSource()
{
    const std::lock_guard lock(TheMixer()._lock);
    TheMixer()._sources.push_back(this);
}

SoundSource::~SoundSource()
{
    // Before the lock, which Stop takes itself. It leaves a sounding voice to the mixer to fade
    // out.
    Stop();
    const std::lock_guard lock(TheMixer()._lock);
    std::erase(TheMixer()._sources, this);
}

void SoundSource::SetVolume(float volume)
{
    const std::lock_guard lock(TheMixer()._lock);
    // A single NaN would spread through the sum into everything that is heard.
    _voice.volume = std::isfinite(volume) ? std::max(volume, 0.0f) : 0;
}

void SoundSource::SetPitch(float pitch)
{
    const std::lock_guard lock(TheMixer()._lock);
    // The comparison fails for NaN too, which then plays at 1 like zero and negative values.
    _voice.pitch = pitch > 0 ? std::min(pitch, 16.0f) : 1;
}

void SoundSource::SetLoop(bool loop)
{
    const std::lock_guard lock(TheMixer()._lock);
    _voice.loop = loop;
}

void SoundSource::Play(std::string_view cue)
{
    Stop();
    _cue = cue;
    _status = SourceStatus::Preparing;
    Prepare();
}

void SoundSource::Prepare()
{
    if (_status != SourceStatus::Preparing) return;
    if (_bank && _bank->Status() == BankStatus::Loading) return;

    if (const Sound* sound = _bank ? _bank->Next(_cue) : nullptr) {
        Play(*sound);
    } else {
        _status = SourceStatus::Error;
    }
}

void SoundSource::Play(Sound sound)
{
    Stop();
    _status = SourceStatus::Playing;
    // Made before the lock is taken: it allocates, and the device's thread would have to wait.
    auto reader = sound.ring ? std::make_shared<RingReader>() : nullptr;
    const std::lock_guard lock(TheMixer()._lock);
    _voice.sound = std::move(sound);
    _voice.reader = std::move(reader);
    _voice.position = 0;
    // An empty range makes Add unpack at the first frame it reads.
    _voice.begin = _voice.end = 0;
    _voice.gain = Mixer::unheard;
    _voice.active = true;
}

void SoundSource::Stop()
{
    _status = SourceStatus::Stopped;
    const std::lock_guard lock(TheMixer()._lock);
    // The copy must be made before the sound and the reader are cleared, for it needs both to
    // fade.
    if (_voice.active && _voice.gain > 0) TheMixer()._stopped.push_back(_voice);
    _voice.sound = {};
    _voice.reader.reset();
    _voice.played = 0;
    _voice.active = false;
    _voice.paused = false;
}

void SoundSource::Pause(bool paused)
{
    const std::lock_guard lock(TheMixer()._lock);
    _voice.paused = paused;
}

SourceStatus SoundSource::Status() const
{
    const std::lock_guard lock(TheMixer()._lock);
    return _status == SourceStatus::Playing && !_voice.active ? SourceStatus::Ended : _status;
}

std::int64_t SoundSource::Milliseconds() const
{
    const std::lock_guard lock(TheMixer()._lock);
    // Multiplied first, so that parts of a second survive: 72000 frames give 1500.
    return _voice.played * 1000 / Mixer::rate;
}

}
