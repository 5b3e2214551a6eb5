#pragma once

#include <functional>

#include "engine/core/log.h"
#include "game/coop/session_manager.h"
#include "game/server/backend_api.h"
#include "service/rooms/room_service.h"
#include "tests/game_ui/way_in.h"

// Players with a whole game each, who share the services and the test's clock.
class Friends : public testing::Test {
protected:
    struct Player {
        Player(Friends& all, const std::shared_ptr<service::Services>& services, const std::string& name)
            : hand([&all] { all.Frame(); })
        {
            service::AnswerInProcess(engine::Own<Orvane::ServerSettings>().Address, services);
            Orvane::SessionManager::SetAccess(
                {[&all] { return all.rooms.Connect(); }, [] { return Orvane::BackendAPI::Current().SessionTicket; }});
            Orvane::UserConfig::AgreeTermsOfService();
            Orvane::OthersDataVersions::UpdateTermOfService(testTime);
            for (const char* tip : {"Prologue", "QuestSelect", "MultiMatchingDialog"}) {
                Orvane::PlayerPrefsStaticInstance::SetInt(tip, 0);
            }
            engine::LoadSceneFile("Startup");
            name_ = name;
        }
        TestStage stage;
        tools::Hand hand;
        std::string name_;
    };

    Friends() : services(std::make_shared<service::Services>(Settings())) {}

    void Frame()
    {
        rooms.Tick(RoomTime);
        testTime = testTime.AddSeconds(RoomTime);
        for (const auto& player : players) {
            if (player) player->stage.Frame();
        }
    }
    void Pass(double seconds)
    {
        for (double left = seconds; left > 1e-6; left -= RoomTime) Frame();
    }

    static constexpr double RoomTime = 1 / 60.0;
    std::shared_ptr<service::Services> services;
    service::RoomService rooms{[this](const std::string& ticket) { return services->PlayerOf(ticket); }};
    std::vector<std::unique_ptr<Player>> players;

private:
    static service::Settings Settings()
    {
        auto settings = TestSettings();
        settings.IsTutorialSkipped = true;
        return settings;
    }
};
