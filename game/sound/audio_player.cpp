/*
 * Takes a sound through a small state machine that Update advances each frame: Delaying, then
 * Fading or Playing, and back to Wait through Finish. Pause can interrupt it, and UnPause works
 * out from the other fields where to go on. The overloads that take a name act only if IsPlaying
 * accepts that name.
 */
#include "game/sound/audio_player.h"

#include <algorithm>
#include <cmath>

#include "engine/rx/time.h"

namespace Orvane {

AudioPlayer::AudioPlayer()
{
    EveryFrame().Subscribe([this](Unit) { Update(); }).AddTo(_subscriptions);
}

void AudioPlayer::Play(const engine::Sound& audioClip, float baseVolume, float volumeRate, float delay, float pitch,
                       bool isLoop, Callback callback)
{
    _audioClip = audioClip;
    Begin(audioClip.name, baseVolume, volumeRate, delay, pitch, isLoop, std::move(callback));
}

void AudioPlayer::Begin(const std::string& audioName, float baseVolume, float volumeRate, float delay, float pitch,
                        bool isLoop, Callback callback)
{
    if (_currentState != State::Wait) Stop();
    _volumeRate = volumeRate;
    ChangeVolume(baseVolume);
    _initialDelay = _currentDelay = delay;
    _audioSource.SetPitch(pitch);
    _audioSource.SetLoop(isLoop);
    _callback = std::move(callback);
    _currentAudioName = audioName;
    _currentState = State::Delaying;
    // Without a delay the sound starts within this call, not at the next frame.
    if (delay <= 0) Start();
}

void AudioPlayer::ChangeVolume(float baseVolume)
{
    _baseVolume = baseVolume;
    ApplyVolume();
}

void AudioPlayer::ApplyVolume()
{
    // The share of the fade that is done: 0.5 of 2 seconds gives 0.25, so a fade from 1 to 0 is
    // then at 0.75 of CurrentVolume. A duration of 0 would divide by zero, so there the share is 0
    // until time has passed, then 1.
    const float share = _fadeDuration > 0 ? std::min(_fadeProgress / _fadeDuration, 1.0f) : _fadeProgress > 0 ? 1 : 0;
    _audioSource.SetVolume((_isFading ? std::lerp(_fadeFrom, _fadeTo, share) : 1) * CurrentVolume());
}

void AudioPlayer::Start()
{
    _currentDelay = 0;
    StartSource();
    _currentState = _isFading ? State::Fading : State::Playing;
}

void AudioPlayer::Update()
{
    const float seconds = Time().unscaledDelta;
    if (_currentState == State::Delaying) {
        _currentDelay -= seconds;
        if (_currentDelay <= 0) Start();
    } else if (_currentState == State::Fading) {
        _fadeProgress += seconds;
        ApplyVolume();
        if (_fadeProgress >= _fadeDuration) EndFade();
    } else if (_currentState == State::Playing) {
        const auto status = _audioSource.Status();
        // Preparing still counts as alive, else a source that isn't ready yet would be ended at
        // once.
        if (status != SourceStatus::Playing && status != SourceStatus::Preparing) Finish();
    }
}

void AudioPlayer::EndFade()
{
    _isFading = false;
    const Callback callback = std::exchange(_fadeCallback, {});  // the end callback may begin another fade
    if (_fadeTo > 0) {
        _currentState = State::Playing;
    } else {
        // A fade down to 0 ends the sound, whose own callback thus runs before that of the fade.
        Finish();
    }
    if (callback) callback();
}

void AudioPlayer::Finish()
{
    _currentState = State::Wait;
    _audioSource.Stop();
    _audioClip = {};
    _currentAudioName.clear();
    _initialDelay = _currentDelay = 0;
    _isFading = false;
    // Runs last and is taken out of its member first, so that it can begin a new sound with a new
    // callback and finds the state at Wait.
    if (const Callback callback = std::exchange(_callback, {})) callback();
}

void AudioPlayer::Stop()
{
    // Dropped first, so that a sound which is stopped doesn't report its end.
    _callback = {};
    Finish();
}

void AudioPlayer::Pause()
{
    _audioSource.Pause(true);
    _currentState = State::Pause;
}

void AudioPlayer::UnPause()
{
    if (_currentState != State::Pause) return;
    _audioSource.Pause(false);
    // Start sets _currentDelay to 0, so a value above 0 means that the paused sound hadn't begun
    // yet.
    _currentState = _currentAudioName.empty() ? State::Wait
                    : _currentDelay > 0       ? State::Delaying
                    : _isFading               ? State::Fading
                                              : State::Playing;
}

void AudioPlayer::Fade(float duration, float from, float to, Callback callback)
{
    // In Wait or Pause the call is ignored and its callback isn't kept.
    if (_currentState == State::Wait || _currentState == State::Pause) return;
    _fadeCallback = std::move(callback);
    _fadeProgress = 0;
    _fadeDuration = duration;
    _fadeFrom = from;
    _fadeTo = to;
    _isFading = true;
    if (_currentState != State::Delaying) _currentState = State::Fading;  // a delayed sound fades once it has begun
    ApplyVolume();
}

void AudioPlayer::Stop(const std::string& audioName)
{
    if (IsPlaying(audioName)) Stop();
}

void AudioPlayer::Pause(const std::string& audioName)
{
    if (IsPlaying(audioName)) Pause();
}

void AudioPlayer::UnPause(const std::string& audioName)
{
    if (IsPlaying(audioName)) UnPause();
}

void AudioPlayer::Fade(const std::string& audioName, float duration, float from, float to, Callback callback)
{
    if (IsPlaying(audioName)) Fade(duration, from, to, std::move(callback));
}

}
