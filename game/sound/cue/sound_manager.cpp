/*
 * Connects the channels to sound banks. Load asks the sheets for a bank and reports whether it is
 * usable; after that PlayOn or PlayVoice fetches the same sheet and gives its bank to a player.
 * Voices take a path of their own, because the player is chosen by who speaks.
 */
#include "game/sound/cue/sound_manager.h"

#include "engine/app/content.h"
#include "engine/audio/bank_file.h"
#include "engine/core/random.h"

namespace Orvane::Cue {

FIELDS(SoundManager, BASE(SoundChannels), LocalAcbAssets, TitleCallAcbAssets, AcfAsset)

void SoundManager::OnCreate()
{
    DontDestroy();  // music goes on from scene to scene, and volumes are set once
    CreatePlayers();
    // The key is set before the first banks are handed to the loader.
    SoundBank::UseKey(BankKey::FromText(Settings<BankSettings>("SoundBanks").Key));
    for (const auto* names : {&LocalAcbAssets, &TitleCallAcbAssets}) {
        for (const auto& name : *names) {
            _cueSheets.AddCueSheet(std::make_shared<SoundBank>(name, ContentPath("sounds", name + ".acb")));
        }
    }
    World::Current()
        .sceneUnloaded
        .Subscribe([this](const std::string& scene) {
            // Unloading this one scene keeps the downloaded banks; after others, those that are
            // done are released.
            if (scene != "HomeCourseEditor") _cueSheets.RemoveCueSheets();
        })
        .AddTo(this);
}

void SoundManager::OnStart()
{
    _acfFile.emplace("SOUNDKIT", AcfAsset);
    // A missing or damaged mix file is logged and does not stop the start.
    try {
        _acfFile->Register();
    } catch (...) {
        LogError("[SOUNDKIT] Acfファイルの登録が失敗しました", std::current_exception());
    }
}

void SoundManager::OnEnd()
{
    _cueSheets.RemoveCueSheets();
    DisposePlayers();
}

std::unique_ptr<Orvane::AudioPlayer> SoundManager::NewPlayer() { return std::make_unique<AudioPlayer>(); }
std::unique_ptr<Orvane::AudioPlayer> SoundManager::NewVoicePlayer() { return std::make_unique<VoicePlayer>(); }

Stream<bool> SoundManager::Load(const std::string& audioName)
{
    // An error becomes false, not an exception, so the one who asked decides how to tell it.
    return _cueSheets.LoadAssetAsObservable(audioName).Map(
        [](const std::shared_ptr<ICueSheet>& sheet) { return !sheet->IsError(); });
}

// Many a sound is asked for again and again: one warning says enough.
void SoundManager::TellMissing(const std::string& audioName, const std::string& kind)
{
    // For a local sheet the cast gives null, and the warning goes out without a reason.
    const auto sheet = std::dynamic_pointer_cast<RemoteCueSheet>(_cueSheets.GetAcb(audioName));
    LogOnce(LogLevel::Warning,
            audioName + "という名前の" + kind + "の読み込みに失敗しました" + (sheet ? sheet->Failure() : ""));
}

void SoundManager::PlayOn(Orvane::AudioPlayer& player, const std::string& audioName, float baseVolume,
                          const PlaySettings& settings)
{
    // The cast relies on NewPlayer and NewVoicePlayer, which make nothing but players of this
    // namespace.
    static_cast<AudioPlayer&>(player).Play(_cueSheets.GetAcb(audioName)->AcbAsset(), audioName, baseVolume,
                                           settings.volumeRate, settings.delay, settings.pitch, settings.isLoop,
                                           settings.callback);
}

void SoundManager::CrossFadeBGM(const std::string& audioName, float fadeDuration, float volumeRate, float delay,
                                float pitch, bool isLoop, Callback callback)
{
    // Warns and still goes on: with 2 players and 2 current names the fade is asked for all the
    // same.
    if (_BGM.CurrentNames().size() >= _BGM.Players().size()) {
        LogWarning("クロスフェードするには BGMPlayerNum が足りません");
    }
    SoundChannels::CrossFadeBGM(audioName, fadeDuration, volumeRate, delay, pitch, isLoop, callback);
}

void SoundManager::PlayVoice(const std::string& audioName, const std::string& characterID, float volumeRate,
                             float delay, float pitch, bool isLoop, Callback callback)
{
    if (audioName.empty()) return;
    _voice.WithdrawRequestsOf(characterID);
    // Copies its arguments, as it may run long after this call has returned. The player is picked
    // here too, by who is speaking once the bank is ready.
    const auto play = [=, this](int, bool found) {
        if (!found) return TellMissing(audioName, "Voice");
        GetNextVoicePlayer(characterID)
            .Play(_cueSheets.GetAcb(audioName)->AcbAsset(), audioName, characterID, _voice.BaseVolume(), volumeRate,
                  delay, pitch, isLoop, callback);
    };
    _voice.Request(audioName, Load(audioName), play, characterID);
}

// Prefers the player that this character used last, busy or not, then the first waiting one, then
// the last of all. With A speaking on the first, the second waiting and B on the third, A gets the
// first and C the second; were the second busy too, C would cut B off. Needs at least one voice
// player.
VoicePlayer& SoundManager::GetNextVoicePlayer(const std::string& characterID) const
{
    VoicePlayer* waiting = nullptr;
    for (const auto& player : _voice.Players()) {
        auto& voice = static_cast<VoicePlayer&>(*player);
        if (voice.CharacterID() == characterID) return voice;
        if (!waiting && voice.IsWait()) waiting = &voice;
    }
    return waiting ? *waiting : static_cast<VoicePlayer&>(*_voice.Players().back());
}

void SoundManager::PlayTitleCall()
{
    if (TitleCallAcbAssets.empty()) return;
    const auto index = SharedRandom().Range(0, static_cast<std::int32_t>(TitleCallAcbAssets.size()));
    // The empty ID matches a voice player that no character has used yet, as IDs start out empty.
    PlayVoice(TitleCallAcbAssets[static_cast<std::size_t>(index)], "");
}

float SoundManager::GetSoundLength(const std::string& audioName)
{
    // Only looks and starts no download: a name not asked for yet gives a warning and 0, one still
    // loading gives 0 silently.
    const auto sheet = _cueSheets.GetAcb(audioName);
    if (!sheet || sheet->IsError()) {
        LogOnce(LogLevel::Warning, audioName + "の読み込みに失敗しました");
        return 0;
    }
    const Sound* sound = sheet->IsLoaded() ? sheet->AcbAsset()->Find(audioName) : nullptr;
    return sound ? sound->Seconds() : 0;
}

}
