#pragma once

#include "engine/app/assets.h"
#include "framework/app/unique_component.h"
#include "game/sound/sfx_param.h"
#include "game/sound/sound_channels.h"

namespace Orvane {

// Plays single clips instead of banks. Those of the menus come with the application; others are loaded by their name.
// The game itself runs on Cue::SoundManager.
class SoundManager : public UniqueComponent<SoundManager>, public SoundChannels {
public:
    using SFXParam = Orvane::SFXParam;
    using Clip = Asset<engine::Sound>;

    struct StingAndClip {
        std::string Name;
        std::string Clup;  // address of the clip
    };

    Stream<Clip> LoadAssetAsync(const std::string& address);
    Clip GetAsset(const std::string& address) const;  // none while it isn't loaded

    void PlayVoice(const std::string& audioName, const std::string& characterID, float volumeRate = 1, float delay = 0,
                   float pitch = 1, bool isLoop = false, Callback callback = {}) override;
    void PlayTitleCall() override;
    float GetSoundLength(const std::string& audioName) override;
    Stream<Unit> LoadAllAudios() override;

protected:
    void OnCreate() override;
    void OnEnd() override;

private:
    std::unique_ptr<AudioPlayer> NewPlayer() override { return std::make_unique<AudioPlayer>(); }
    Stream<bool> Load(const std::string& audioName) override;
    void TellMissing(const std::string&, const std::string&) override {}  // silence is enough here
    void PlayOn(AudioPlayer& player, const std::string& audioName, float baseVolume,
                const PlaySettings& settings) override;

    std::vector<StingAndClip> LocalClips;
    std::vector<std::string> TitleCallAudioClips;
    std::map<std::string, Clip> _localClips;
    std::size_t _nextVoicePlayerNo = 0;
};

}
