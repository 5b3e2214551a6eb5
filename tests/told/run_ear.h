#pragma once

#include "game/sound/cue/sound_manager.h"

// Hears what a game plays, instead of a player: it is there before the game asks for its first sound. So no run depends
// on sounds, which take frames to load.
class RunEar : public Orvane::Cue::SoundManager {
public:
    std::map<std::string, int> Effects;
    engine::Subject<std::string> Music;

    void PlaySFX(const std::string& name, float, float, float, bool, Callback) override { ++Effects[name]; }
    void PlayLoopSFX(const std::string& name) override { ++Effects[name]; }
    void PlayVoice(const std::string& name, const std::string&, float, float, float, bool, Callback) override
    {
        ++Effects[name];
    }
    void PlayBGM(const std::string& name, float, float, float, bool, bool, Callback) override { Music.OnNext(name); }
    void CrossFadeBGM(const std::string& name, float, float, float, float, bool, Callback) override
    {
        Music.OnNext(name);
    }
    void SwitchFadeOutInBGM(const std::string& name, float, float, float, float, float, bool, Callback) override
    {
        Music.OnNext(name);
    }

private:
    engine::Stream<bool> Load(const std::string&) override { return engine::Return(false); }
    void TellMissing(const std::string&, const std::string&) override {}
};
