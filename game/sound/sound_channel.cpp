/*
 * Passes orders for one kind of sound to its players and keeps a list of the requests whose sound
 * is still loading. A request's callback runs only if its entry is still in that list when the
 * load answers, so stopping removes entries as well as stopping players. Pausing and fading reach
 * the players alone: a sound that arrives later starts all the same.
 */
#include "game/sound/sound_channel.h"

#include <algorithm>

namespace Orvane {

void SoundChannel::ChangeBaseVolume(float volume)
{
    _baseVolume = volume;
    for (const auto& player : _players) {
        // A waiting player is skipped, as the base volume is handed over with its next sound.
        if (player->CurrentState() != AudioPlayer::State::Wait) player->ChangeVolume(volume);
    }
}

std::vector<std::string> SoundChannel::CurrentNames() const
{
    std::vector<std::string> names;
    for (const auto& player : _players) {
        if (!player->CurrentAudioName().empty()) names.push_back(player->CurrentAudioName());
    }
    return names;
}

bool SoundChannel::IsPlaying(const std::string& audioName) const
{
    // An empty name would match the players that have nothing in play.
    return !audioName.empty() &&
           std::ranges::any_of(_players, [&](const auto& player) { return player->CurrentAudioName() == audioName; });
}

bool SoundChannel::CanFade() const
{
    return std::ranges::any_of(_players, [](const auto& player) {
        return player->CurrentState() != AudioPlayer::State::Wait &&
               player->CurrentState() != AudioPlayer::State::Pause;
    });
}

void SoundChannel::Stop()
{
    WithdrawRequests();
    for (const auto& player : _players) player->Stop();
}

void SoundChannel::Stop(const std::string& audioName)
{
    std::erase_if(_requests, [&](const Pending& request) { return request.audioName == audioName; });
    for (const auto& player : _players) player->Stop(audioName);
}

void SoundChannel::Pause()
{
    for (const auto& player : _players) player->Pause();
}

void SoundChannel::Pause(const std::string& audioName)
{
    for (const auto& player : _players) player->Pause(audioName);
}

void SoundChannel::UnPause()
{
    for (const auto& player : _players) player->UnPause();
}

void SoundChannel::UnPause(const std::string& audioName)
{
    for (const auto& player : _players) player->UnPause(audioName);
}

void SoundChannel::Fade(float duration, float from, float to, Callback callback)
{
    for (const auto& player : _players) player->Fade(duration, from, to, callback);
}

void SoundChannel::Fade(const std::string& audioName, float duration, float from, float to, Callback callback)
{
    for (const auto& player : _players) player->Fade(audioName, duration, from, to, callback);
}

void SoundChannel::Request(const std::string& audioName, const Stream<bool>& load, Function<void(int, bool)> arrived,
                           const std::string& speaker)
{
    const int number = ++_lastRequest;
    // Listed before subscribing, so that a load that answers at once finds its request.
    _requests.push_back({number, audioName, speaker});
    load.Subscribe([this, number, arrived](const bool& found) {
            const auto isThis = [number](const Pending& request) { return request.number == number; };
            // A withdrawn request erases nothing, and its callback is dropped.
            if (std::erase_if(_requests, isThis) > 0) arrived(number, found);
        })
        .AddTo(_loading);
}

bool SoundChannel::IsRequested(const std::string& audioName) const
{
    return std::ranges::find(_requests, audioName, &Pending::audioName) != _requests.end();
}

void SoundChannel::WithdrawRequestsOf(const std::string& speaker)
{
    std::erase_if(_requests, [&](const Pending& request) { return request.speaker == speaker; });
}

void SoundChannel::StopOlderThan(int request)
{
    for (const auto& player : _players) {
        // When request 7 arrives, players marked 5 and 6 stop, while one marked 8 plays on.
        if (player->request < request) player->Stop();
    }
}

void SoundChannel::Dispose()
{
    // Loads are let go first, so that none can still start a player that is being disposed.
    _loading.Dispose();
    for (const auto& player : _players) player->Dispose();
}

}
