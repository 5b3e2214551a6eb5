#pragma once

#include <gtest/gtest.h>

#include "framework/prefs/player_prefs.h"
#include "game/server/server_settings.h"
#include "game/state/user_config.h"
#include "service/embedded/in_process.h"
#include "tests/service/device.h"
#include "tests/support/changed_content.h"
#include "tests/support/temporary_folder.h"
#include "tests/support/test_stage.h"

// The game from its start on, with its own services behind it, and a player who has agreed to the terms before.
class WayIn : public testing::Test {
protected:
    std::string ContentWith(const std::string& file, const std::optional<std::string>& text)
    {
        return ::ContentWith(folder.path, file, text);
    }

    void Start(const std::string& content = "content", bool isTutorialSkipped = true)
    {
        auto settings = TestSettings(serviceFolder);
        settings.IsTutorialSkipped = isTutorialSkipped;
        settings.UtcNow = [this] { return testTime.AddSeconds(stage ? engine::Time().real : 0); };
        services = std::make_shared<service::Services>(settings);
        stage.emplace(engine::EngineSettings{.content = content, .data = data});
        service::AnswerInProcess(engine::Own<Orvane::ServerSettings>().Address, services);
        Orvane::UserConfig::AgreeTermsOfService();
        Orvane::OthersDataVersions::UpdateTermOfService(testTime);
        if (hasName) Orvane::PlayerPrefsStaticInstance::SetInt("Prologue", 0);
        engine::LoadSceneFile("Startup");
    }

    // Closes the box with these words.
    void Read(const std::string& text)
    {
        stage->hand.Expect(text, "MessageBox/Message");
        stage->hand.Tap("OK");
        stage->hand.WaitUntilGone("MessageBox");
    }
    void ComeHome()
    {
        stage->hand.Tap("TapToStart", 20);
        stage->hand.WaitFor("Menu_Home");
        stage->hand.WaitUntilGone("RaycastBlock");
    }

    bool hasName = true;  // or was at least asked for it
    std::string data;     // where preferences lie; empty: nowhere
    std::shared_ptr<service::Services> services;
    std::optional<TestStage> stage;

    TemporaryFolder folder;
    std::string serviceFolder;  // where the services keep what they know; empty: nowhere
};
