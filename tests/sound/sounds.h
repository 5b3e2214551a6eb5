#pragma once

#include <gtest/gtest.h>

#include "engine/app/content.h"
#include "engine/audio/bank_file.h"
#include "engine/audio/mixer.h"
#include "engine/core/log.h"
#include "game/sound/cue/sound_manager.h"
#include "game/sound/sound_player.h"
#include "tests/support/temporary_folder.h"
#include "tests/support/test_stage.h"

// A stage whose content is a folder of short steady tones, and ears.
struct SoundStage : testing::Test {
    const TemporaryFolder content;
    std::vector<std::string> warnings;
    engine::LogSink before = engine::SetLogSink([this](engine::LogLevel level, std::string_view text) {
        if (level >= engine::LogLevel::Warning) warnings.emplace_back(text);
    });
    TestStage stage{engine::EngineSettings{.content = content.path}};
    Orvane::SoundPlayer& sounds = Orvane::SoundPlayer::Instance();

    SoundStage()
    {
        engine::Mixer::Instance().Tick(0);  // drops the last block of what another test cut off
        engine::CreateFolder(content.path + "/sounds");
        engine::CreateFolder(content.path + "/settings/Configurations");
        engine::WriteFile(content.path + "/settings/Configurations/SoundMix.json", "{}");
    }
    ~SoundStage() override { engine::SetLogSink(before); }

    void Write(const std::string& name, float seconds = 1, int level = 8192)
    {
        std::vector<std::int16_t> samples(static_cast<std::size_t>(seconds * 48000), static_cast<std::int16_t>(level));
        const auto key = engine::BankKey::FromText(engine::Settings<engine::BankSettings>("SoundBanks").Key);
        engine::WriteBank(content.path + "/sounds/" + name + ".acb", {engine::Sound::Of(name, 48000, 1, samples)}, key);
    }
    // Loaded, so that it plays within the call.
    void Have(const std::string& name, float seconds = 1, int level = 8192)
    {
        Write(name, seconds, level);
        stage.Run(Orvane::Cue::SoundManager::Instance().LoadAudios({name}, {}));
    }
    float Loudness()  // 1 is a single sound of the usual level
    {
        std::vector<float> out(512);
        engine::Mixer::Instance().Render(out);
        return out.back() * 4;
    }
};
