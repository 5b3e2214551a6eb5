/*
 * Takes each request for an effect or a piece of music through loading, then chooses a player and
 * starts it with PlayOn. Effects use the players in turn; music takes an idle one. Orders for
 * other music raise _musicOrders, and a switch goes on after its fade-out only if its number is
 * still the latest. Jingles lower the music's base volume and keep the level to return to in
 * _defaultVolume. CreatePlayers has to run before the first sound, since players are picked
 * without a check for an empty list.
 */
#include "game/sound/sound_channels.h"

#include <algorithm>

#include "engine/core/fields.h"
#include "engine/rx/combine.h"

namespace Orvane {

FIELDS(SoundChannels, PlayBGMNum, BaseBGMVolume, PlaySFXNum, BaseSFXVolume, PlayVoiceNum, BaseVoiceVolume,
       ShouldAdjustVolumeRate)

void SoundChannels::CreatePlayers()
{
    _BGM.ChangeBaseVolume(BaseBGMVolume);
    _SFX.ChangeBaseVolume(BaseSFXVolume);
    _voice.ChangeBaseVolume(BaseVoiceVolume);
    // At least one player for each channel, whatever the content says, because the choice of a
    // player needs a list that isn't empty.
    for (int i = 0; i < std::max(PlayBGMNum, 1); ++i) _BGM.Add(NewPlayer());
    for (int i = 0; i < std::max(PlaySFXNum, 1); ++i) _SFX.Add(NewPlayer());
    for (int i = 0; i < std::max(PlayVoiceNum, 1); ++i) _voice.Add(NewVoicePlayer());
}

void SoundChannels::DisposePlayers()
{
    for (SoundChannel* channel : {&_BGM, &_SFX, &_voice}) channel->Dispose();
}

// ---- Effects ----

void SoundChannels::PlaySFX(const std::string& audioName, float volumeRate, float delay, float pitch, bool isLoop,
                            Callback callback)
{
    // The settings are copied, since the load may answer long after the call. The rate is adjusted
    // on arrival, against what plays by then.
    _SFX.Request(audioName, Load(audioName), [=, this](int, bool found) {
        if (!found) return TellMissing(audioName, "SE");
        const float adjusted = AdjustVolumeRate(volumeRate, audioName);
        // A dropped effect takes no player, and its callback doesn't run.
        if (adjusted <= 0) return;
        PlayOn(GetNextPlayer(_SFX, _nextSFXPlayerNo), audioName, _SFX.BaseVolume(),
               {adjusted, delay, pitch, isLoop, callback});
    });
}

// The same effect several times at once would only be louder.
float SoundChannels::AdjustVolumeRate(float volumeRate, const std::string& audioName) const
{
    if (!ShouldAdjustVolumeRate) return volumeRate;
    for (const auto& player : _SFX.Players()) {
        if (player->CurrentAudioName() != audioName || player->CurrentVolume() <= 0) continue;
        // A delayed effect is measured by how much of its delay has passed, so two that are asked
        // for together count as a repeat even before either is heard.
        const bool waits = player->CurrentState() == AudioPlayer::State::Delaying;
        const float played = waits ? player->ElapsedDelay() : player->PlayedTime();
        if (played <= 0.025f) return 0;
        // With the same effect begun 0.04 and 0.08 seconds ago on two players, a rate of 1 becomes
        // 1 * 0.8 * 0.9 = 0.72. One begun 0.02 seconds ago drops the new one.
        volumeRate *= played <= 0.05f ? 0.8f : played <= 0.1f ? 0.9f : 1;
    }
    return volumeRate;
}

AudioPlayer& SoundChannels::GetNextPlayer(const SoundChannel& channel, std::size_t& next)
{
    const auto& players = channel.Players();
    if (next >= players.size()) next = 0;
    // Looks from `next` to the end without wrapping. If player 1 loops and `next` is 1, player 2
    // is taken and `next` becomes 3. If all the rest loop, the one at `next` is taken anyway.
    const auto free = std::find_if(players.begin() + static_cast<std::ptrdiff_t>(next), players.end(),
                                   [](const auto& player) { return !player->IsLoop(); });
    if (free != players.end()) next = static_cast<std::size_t>(free - players.begin());
    return *players[next++];
}

void SoundChannels::PlayLoopSFX(const std::string& audioName)
{
    // The first caller isn't listed, only those after it: three callers leave two entries, and the
    // third StopLoopSFX finds none and stops the sound. A loop that still loads counts too, or a
    // second call would start it twice.
    if (_SFX.IsPlaying(audioName) || _SFX.IsRequested(audioName)) {
        _playingLoopSFXList.push_back(audioName);
    } else {
        PlaySFX(audioName, 1, 0, 1, true);
    }
}

void SoundChannels::StopLoopSFX(const std::string& audioName)
{
    const auto holder = std::ranges::find(_playingLoopSFXList, audioName);
    if (holder != _playingLoopSFXList.end()) {
        _playingLoopSFXList.erase(holder);
    } else {
        StopSFX(audioName);
    }
}

// Whoever held a loop that is stopped holds nothing any more.
void SoundChannels::StopSFX()
{
    _playingLoopSFXList.clear();
    _SFX.Stop();
}

void SoundChannels::StopSFX(const std::string& audioName)
{
    std::erase(_playingLoopSFXList, audioName);
    _SFX.Stop(audioName);
}

// ---- Music ----

void SoundChannels::RequestBGM(const std::string& audioName, PlaySettings settings, bool allowsDuplicate,
                               std::optional<MusicFade> fadeIn)
{
    // Of several pieces that still load, the one that was asked for last is the one that is wanted.
    if (!allowsDuplicate) {
        _BGM.WithdrawRequests();
        // Overrules a switch that is still fading out, which would otherwise replace this piece
        // later.
        ++_musicOrders;
    }
    _BGM.Request(audioName, Load(audioName), [=, this](int request, bool found) {
        if (!found) return TellMissing(audioName, "BGM");
        // Older music goes only now that the new piece is there; a name that isn't found leaves it
        // alone.
        if (!allowsDuplicate) _BGM.StopOlderThan(request);
        AudioPlayer& player = GetNextBGMPlayer();
        // If the music was brought back while the jingle loaded, _defaultVolume is empty and the
        // base volume is already the right one.
        const bool stepsForward = settings.isOverLoweredMusic && _defaultVolume;
        PlayOn(player, audioName, stepsForward ? *_defaultVolume : _BGM.BaseVolume(), settings);
        player.request = request;
        // This player alone: the same piece may still be fading out on another.
        if (fadeIn) player.Fade(fadeIn->duration, 0, 1, fadeIn->callback);
    });
}

void SoundChannels::PlayBGM(const std::string& audioName, float volumeRate, float delay, float pitch, bool isLoop,
                            bool allowsDuplicate, Callback callback)
{
    RequestBGM(audioName, {volumeRate, delay, pitch, isLoop, callback}, allowsDuplicate);
}

AudioPlayer& SoundChannels::GetNextBGMPlayer() const
{
    const auto& players = _BGM.Players();
    const auto waiting = std::ranges::find_if(players, [](const auto& player) {
        return !player->IsLoop() && player->CurrentState() == AudioPlayer::State::Wait;
    });
    // When no player is idle, the last one is used: with three busy players, a fourth piece gets
    // the third.
    return waiting == players.end() ? *players.back() : **waiting;
}

void SoundChannels::CrossFadeBGM(const std::string& audioName, float fadeDuration, float volumeRate, float delay,
                                 float pitch, bool isLoop, Callback callback)
{
    for (const auto& name : _BGM.CurrentNames()) _BGM.Fade(name, fadeDuration, 1, 0);
    // Done here because RequestBGM skips both when duplicates are allowed, and they must be
    // allowed so that the arriving piece doesn't cut off those that fade out.
    _BGM.WithdrawRequests();
    ++_musicOrders;
    // Whoever asked hears of the end of the fade, and of the end of the music too.
    RequestBGM(audioName, {volumeRate, delay, pitch, isLoop, callback}, true, MusicFade{fadeDuration, callback});
}

void SoundChannels::SwitchFadeInBGM(const std::string& audioName, float fadeInDuration, float volumeRate, float delay,
                                    float pitch, bool isLoop, Callback callback)
{
    StopBGM();
    // The callback belongs to the fade alone, so it tells nothing of the end of the piece.
    RequestBGM(audioName, {volumeRate, delay, pitch, isLoop, {}}, false, MusicFade{fadeInDuration, callback});
}

void SoundChannels::SwitchFadeOutInBGM(const std::string& audioName, float fadeOutDuration, float fadeInDuration,
                                       float volumeRate, float delay, float pitch, bool isLoop, Callback callback)
{
    AfterFadeOut(fadeOutDuration, [=, this](bool) {
        SwitchFadeInBGM(audioName, fadeInDuration, volumeRate, delay, pitch, isLoop, callback);
    });
}

void SoundChannels::SwitchFadeOutBGM(const std::string& audioName, float fadeOutDuration, float volumeRate, float delay,
                                     float pitch, bool isLoop, Callback callback)
{
    AfterFadeOut(fadeOutDuration, [=, this](bool hasFaded) {
        PlayBGM(audioName, volumeRate, delay, pitch, isLoop);
        // Runs when the old music has gone silent and the new piece has been asked for, which may
        // still be loading. If nothing faded, it doesn't run.
        if (hasFaded && callback) callback();
    });
}

// Every player tells the end of its fade, but only the first one finds its order still standing.
void SoundChannels::AfterFadeOut(float duration, Function<void(bool)> next)
{
    // Without a sound to fade, no player would report an end, so the next step is taken at once.
    if (!_BGM.CanFade()) return next(false);
    _BGM.WithdrawRequests();
    // `next` has to place an order that raises _musicOrders, as PlayBGM does by default. That
    // makes the number out of date for the second of two fading players, which would otherwise run
    // `next` again.
    _BGM.Fade(duration, 1, 0, [this, next, order = ++_musicOrders] {
        if (order == _musicOrders) next(true);
    });
}

// ---- Jingles over lowered music ----

void SoundChannels::LowerBGM(float rate)
{
    // Kept only the first time, so that jingles don't lower the music twice: from 0.8 at a rate of
    // 0.25, two calls in a row both give 0.2.
    if (!_defaultVolume) _defaultVolume = _BGM.BaseVolume();
    _BGM.ChangeBaseVolume(*_defaultVolume * rate);
}

void SoundChannels::ChangeBaseBGMVolume(float volume)
{
    // A volume set from outside ends the lowered state, and the level from before must not come
    // back over it.
    _defaultVolume.reset();
    _BGM.ChangeBaseVolume(volume);
}

void SoundChannels::PlayStrengthenJingle(const std::string& audioName, float rate)
{
    LowerBGM(rate);
    // A duplicate is allowed so that the music goes on beneath the jingle.
    RequestBGM(audioName, {.isOverLoweredMusic = true}, true);
}

void SoundChannels::PlayLevelStrengthenJingle(const std::string& audioName, float rate)
{
    LowerBGM(rate);
    PlaySFX(audioName);
}

void SoundChannels::ChangeBackVolumeAfterStrenghten()
{
    if (const auto volume = std::exchange(_defaultVolume, {})) ChangeBaseBGMVolume(*volume);
}

// ---- Effects and music together ----

void SoundChannels::Stop()
{
    StopSFX();
    StopBGM();
}

void SoundChannels::Pause()
{
    _SFX.Pause();
    _BGM.Pause();
}

void SoundChannels::UnPause()
{
    _SFX.UnPause();
    _BGM.UnPause();
}

void SoundChannels::FadeOut(float duration)
{
    for (SoundChannel* channel : {&_BGM, &_SFX}) {
        // Otherwise a sound that is still loading would start after the fade and be heard.
        channel->WithdrawRequests();
        channel->Fade(duration, 1, 0);
    }
}

Stream<Unit> SoundChannels::LoadAudios(const std::vector<std::string>& seAddresses,
                                       const std::vector<std::string>& bgmAddresses)
{
    std::vector<Stream<bool>> loads;
    for (const auto* addresses : {&seAddresses, &bgmAddresses}) {
        for (const auto& address : *addresses) loads.push_back(Load(address));
    }
    // Tells only that loading is over; which sounds were found is lost here.
    return WhenAll(loads).ToUnit();
}

}
