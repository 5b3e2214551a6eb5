#pragma once

#include "framework/app/unique_component.h"
#include "game/sound/cue/audio_player.h"
#include "game/sound/cue/cue_sheets.h"
#include "game/sound/cue/local_acf_file.h"
#include "game/sound/sound_channels.h"

namespace Orvane::Cue {

// Plays every sound of the game from banks. A sound's bank carries its name, and is loaded when it is first asked for.
class SoundManager : public UniqueComponent<SoundManager>, public SoundChannels {
public:
    void CrossFadeBGM(const std::string& audioName, float fadeDuration = 1, float volumeRate = 1, float delay = 0,
                      float pitch = 1, bool isLoop = true, Callback callback = {}) override;
    void PlayVoice(const std::string& audioName, const std::string& characterID, float volumeRate = 1, float delay = 0,
                   float pitch = 1, bool isLoop = false, Callback callback = {}) override;
    void PlayTitleCall() override;
    float GetSoundLength(const std::string& audioName) override;

    Stream<Unit> LoadAllAudios() override { return ReturnUnit(); }

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnEnd() override;

private:
    std::unique_ptr<Orvane::AudioPlayer> NewPlayer() override;
    std::unique_ptr<Orvane::AudioPlayer> NewVoicePlayer() override;
    Stream<bool> Load(const std::string& audioName) override;
    void TellMissing(const std::string& audioName, const std::string& kind) override;
    void PlayOn(Orvane::AudioPlayer& player, const std::string& audioName, float baseVolume,
                const PlaySettings& settings) override;
    VoicePlayer& GetNextVoicePlayer(const std::string& characterID) const;

    std::vector<std::string> LocalAcbAssets;      // banks that came with the application and stay loaded
    std::vector<std::string> TitleCallAcbAssets;  // one of them is played at the title
    std::string AcfAsset = "Configurations/SoundMix";

    CueSheets _cueSheets;
    std::optional<LocalAcfFile> _acfFile;
};

}
