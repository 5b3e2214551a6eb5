#pragma once

#include <string>

#include "engine/audio/sound_source.h"
#include "engine/core/function.h"
#include "engine/rx/subscription.h"
#include "framework/names.h"

namespace Orvane {

// Plays one sound at a time: after a delay, with fades, and tells its end. It moves on once a frame, on the real clock,
// so that a paused or slowed run doesn't hold up its music.
class AudioPlayer {
public:
    enum class State { Wait, Delaying, Playing, Pause, Fading };
    using Callback = Function<void()>;

    AudioPlayer();
    virtual ~AudioPlayer() = default;
    AudioPlayer(const AudioPlayer&) = delete;
    AudioPlayer& operator=(const AudioPlayer&) = delete;

    void Play(const engine::Sound& audioClip, float baseVolume, float volumeRate, float delay, float pitch, bool isLoop,
              Callback callback = {});
    void ChangeVolume(float baseVolume);
    void Stop();  // without the end callback
    void Pause();
    void UnPause();
    void Fade(float duration, float from, float to, Callback callback = {});  // to 0 ends the sound
    void Dispose() { _subscriptions.Dispose(); }

    // The same, if the player plays the sound of that name.
    void Stop(const std::string& audioName);
    void Pause(const std::string& audioName);
    void UnPause(const std::string& audioName);
    void Fade(const std::string& audioName, float duration, float from, float to, Callback callback = {});

    int request = 0;  // which one it plays, by the channel's count

    State CurrentState() const { return _currentState; }
    const std::string& CurrentAudioName() const { return _currentAudioName; }  // empty when it waits
    float CurrentVolume() const { return _baseVolume * _volumeRate; }
    float ElapsedDelay() const { return _initialDelay - _currentDelay; }
    float PlayedTime() const { return static_cast<float>(_audioSource.Milliseconds()) / 1000; }
    bool IsLoop() const { return _audioSource.IsLoop() && _audioSource.Status() == SourceStatus::Playing; }

protected:
    void Begin(const std::string& audioName, float baseVolume, float volumeRate, float delay, float pitch, bool isLoop,
               Callback callback);
    virtual void StartSource() { _audioSource.Play(_audioClip); }

    engine::SoundSource _audioSource;

private:
    bool IsPlaying(const std::string& audioName) const { return !audioName.empty() && audioName == _currentAudioName; }
    void Update();
    void Start();
    void ApplyVolume();
    void EndFade();
    void Finish();

    Life _subscriptions;
    engine::Sound _audioClip;
    std::string _currentAudioName;
    Callback _callback;
    State _currentState = State::Wait;
    float _baseVolume = 0;
    float _volumeRate = 0;
    float _initialDelay = 0;
    float _currentDelay = 0;
    float _fadeProgress = 0;
    float _fadeDuration = 0;
    float _fadeFrom = 0;
    float _fadeTo = 0;
    bool _isFading = false;  // also while it waits for the end of the delay or of a pause
    Callback _fadeCallback;
};

}
