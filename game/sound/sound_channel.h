#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/rx/stream.h"
#include "game/sound/audio_player.h"

namespace Orvane {

// The players of one kind of sound and their common volume, with what was asked for but is still being loaded: to stop
// a sound means both.
class SoundChannel {
public:
    using Callback = AudioPlayer::Callback;

    void Add(std::unique_ptr<AudioPlayer> player) { _players.push_back(std::move(player)); }
    const std::vector<std::unique_ptr<AudioPlayer>>& Players() const { return _players; }

    float BaseVolume() const { return _baseVolume; }
    void ChangeBaseVolume(float volume);

    std::vector<std::string> CurrentNames() const;  // of what is in play, in the order of the players
    bool IsPlaying() const { return !CurrentNames().empty(); }
    bool IsPlaying(const std::string& audioName) const;
    bool CanFade() const;  // something is in play and not paused

    void Stop();
    void Stop(const std::string& audioName);
    void Pause();
    void Pause(const std::string& audioName);
    void UnPause();
    void UnPause(const std::string& audioName);
    void Fade(float duration, float from, float to, Callback callback = {});
    void Fade(const std::string& audioName, float duration, float from, float to, Callback callback = {});

    // Calls the function with the request's number once the stream says whether there is something to play, unless the
    // request was withdrawn meanwhile. `speaker` is whom a voice belongs to.
    void Request(const std::string& audioName, const Stream<bool>& load, Function<void(int, bool)> arrived,
                 const std::string& speaker = {});
    bool IsRequested(const std::string& audioName) const;
    void WithdrawRequests() { _requests.clear(); }
    void WithdrawRequestsOf(const std::string& speaker);
    void StopOlderThan(int request);

    void Dispose();

private:
    struct Pending {
        int number;
        std::string audioName;
        std::string speaker;
    };

    std::vector<std::unique_ptr<AudioPlayer>> _players;
    float _baseVolume = 1;
    std::vector<Pending> _requests;
    int _lastRequest = 0;
    Life _loading;
};

}
