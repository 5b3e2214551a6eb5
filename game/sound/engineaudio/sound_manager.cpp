/*
 * Plays single clips, which come from two places: the menu's names from a map filled at creation,
 * others from the catalog. LoadAssetAsync and GetAsset make the same split, so what the first has
 * loaded the second can find. Playing takes both steps: Load reports success, then PlayOn fetches
 * the clip by name.
 */
#include "game/sound/engineaudio/sound_manager.h"

#include <algorithm>

#include "engine/core/random.h"
#include "framework/assets/catalog_assets_manager.h"
#include "game/sound/engineaudio/audio_clip.h"
#include "game/sound/sound_names.h"

namespace Orvane {

using StingAndClip = SoundManager::StingAndClip;
FIELDS(StingAndClip, Name, Clup)
FIELDS(SoundManager, BASE(SoundChannels), LocalClips, TitleCallAudioClips)

namespace {

// Decides by name alone where a clip is looked for. A name listed here is never asked of the
// catalog, even if LocalClips lacks it.
bool IsBuiltin(std::string_view address)
{
    static constexpr std::string_view group[] = {
        "bgm_title",
        "se_menu_game_start",
        "se_menu_tap_ok",
        "se_menu_tap_cancel",
        "se_menu_tap_gacha_10ren",
        "se_menu_window_open",
        "se_menu_window_close",
        "se_menu_tap_common",
        "se_menu_tap_return",
        "se_menu_tap_tab",
        "se_menu_tap_matching",
    };
    return std::ranges::find(group, address) != std::end(group);
}

}

void SoundManager::OnCreate()
{
    CreatePlayers();
    // Stored under Name, not under the clip's address, so Name must match the built-in list to be
    // found. Of two entries with one Name the first stays.
    for (const auto& [name, clip] : LocalClips) _localClips.emplace(name, AssetLoader<Sound>::Load(clip));
}

void SoundManager::OnEnd() { DisposePlayers(); }

Stream<SoundManager::Clip> SoundManager::LoadAssetAsync(const std::string& address)
{
    if (!IsBuiltin(address)) return GlobalCatalogAssetsManager::LoadAssetAsObservable<Sound>(address);
    if (const auto clip = GetAsset(address)) return Return(clip);
    // The error travels in the stream, where Load can turn it into false.
    return Throw<Clip>(KeyNotFoundException("no built-in clip is called " + address));
}

SoundManager::Clip SoundManager::GetAsset(const std::string& address) const
{
    if (IsBuiltin(address)) {
        const auto local = _localClips.find(address);
        return local == _localClips.end() ? nullptr : local->second;
    }
    // Asked first, so that a clip not loaded yet gives null and not a Get for something absent.
    if (!GlobalCatalogAssetsManager::Has(address)) return nullptr;
    return GlobalCatalogAssetsManager::Get<Sound>(address);
}

Stream<bool> SoundManager::Load(const std::string& audioName)
{
    // Any failure ends as false, so listeners need to handle only one kind of answer.
    return LoadAssetAsync(audioName).To(true).Catch([] { return Return(false); });
}

void SoundManager::PlayOn(AudioPlayer& player, const std::string& audioName, float baseVolume,
                          const PlaySettings& settings)
{
    // Dereferences without a check: call it only once Load has answered true for this name.
    player.Play(*GetAsset(audioName), baseVolume, settings.volumeRate, settings.delay, settings.pitch, settings.isLoop,
                settings.callback);
}

// The character's ID is ignored, so a new line isn't matched to the player of the character's last
// one. The player is taken when the clip is ready, not when it is asked for.
void SoundManager::PlayVoice(const std::string& audioName, const std::string&, float volumeRate, float delay,
                             float pitch, bool isLoop, Callback callback)
{
    if (audioName.empty()) return;
    _voice.Request(audioName, Load(audioName), [=, this](int, bool found) {
        if (!found) return;
        PlayOn(GetNextPlayer(_voice, _nextVoicePlayerNo), audioName, _voice.BaseVolume(),
               {volumeRate, delay, pitch, isLoop, callback});
    });
}

void SoundManager::PlayTitleCall()
{
    if (TitleCallAudioClips.empty()) return;
    const auto index = SharedRandom().Range(0, static_cast<std::int32_t>(TitleCallAudioClips.size()));
    PlayVoice(TitleCallAudioClips[static_cast<std::size_t>(index)], "");
}

float SoundManager::GetSoundLength(const std::string& audioName)
{
    // Doesn't load anything: a clip that isn't there yet has length 0.
    const auto clip = GetAsset(audioName);
    return clip ? clip->Seconds() : 0;
}

// Voices and whatever else has no kind in its name are left to be loaded when somebody speaks.
Stream<Unit> SoundManager::LoadAllAudios()
{
    return LoadAudios(SoundsNamed({"se_", "SE_"}), SoundsNamed({"bgm_", "jingle_"}));
}

}
