#pragma once

#include "engine/ui/label.h"
#include "game/coop/session_manager.h"
#include "game/data/gv.h"
#include "game/server/backend_api.h"
#include "service/rooms/room_service.h"
#include "tests/game_ui/way_in.h"

// Players with a whole game each. They share the services, the rooms and the test's clock.
class Friends : public testing::Test {
protected:
    static constexpr double frame = 1 / 60.0;

    struct Player {
        explicit Player(Friends& all) : hand([&all] { all.Frame(); })
        {
            using namespace Orvane;
            service::AnswerInProcess(engine::Own<ServerSettings>().Address, all.services);
            SessionManager::SetAccess(
                {[&all] { return all.rooms.Connect(); }, [] { return BackendAPI::Current().SessionTicket; }});
            UserConfig::AgreeTermsOfService();
            OthersDataVersions::UpdateTermOfService(testTime);
            for (const char* read : {"Prologue", "QuestSelect", "MultiMatchingDialog"}) {
                PlayerPrefsStaticInstance::SetInt(read, 0);
            }
            engine::LoadSceneFile("Startup");
        }

        TestStage stage;
        tools::Hand hand;
    };

    Friends() : services(std::make_shared<service::Services>(Settings())) {}
    ~Friends() override
    {
        while (!players.empty()) players.pop_back();
    }

    // Another one comes home and has read what there was to read.
    void Join(const std::string& name)
    {
        players.push_back(std::make_unique<Player>(*this));
        As(players.size() - 1, [&](tools::Hand& hand) {
            hand.Tap("TapToStart", 20);
            hand.WaitFor("Menu_Home", 20);
            hand.WaitUntilGone("RaycastBlock");
            for (int campaign = 0; campaign < 2; ++campaign) {
                hand.Tap("CloseGetRewardDialog");
                hand.Tap("LoginBonusDialog/CloseButton");
            }
            for (int picture = 0; picture < 2; ++picture) hand.Tap("WindowButton");
            hand.Tap("NoticeListDialog/CloseButton");
            hand.WaitUntilGone("NoticeListDialog");
            Orvane::UserConfig::UpdateDisplayName(Orvane::gv::Instance().CurrentUser.UserID(), name)
                .Subscribe()
                .Detach();
            Pass(3);
        });
    }
    void Quit(std::size_t who) { players[who].reset(); }  // its connection goes with it

    // What is called meanwhile happens in that player's game.
    template<class F> void As(std::size_t who, F act)
    {
        const engine::Engine::Turn turn(players[who]->stage.Engine());
        act(players[who]->hand);
    }
    template<class F> void AsAll(F act)
    {
        for (std::size_t who = 0; who < players.size(); ++who) {
            if (players[who]) As(who, act);
        }
    }

    void Frame()
    {
        rooms.Tick(frame);
        testTime = testTime.AddSeconds(frame);
        for (const auto& player : players) {
            if (player) player->stage.Frame();
        }
    }
    void Pass(double seconds)
    {
        for (double left = seconds; left > 1e-6; left -= frame) Frame();
    }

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
