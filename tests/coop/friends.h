#pragma once

#include "service/rooms/room_service.h"
#include "tests/coop/way_home.h"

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
        }

        TestStage stage;
        tools::Hand hand;
        bool isFrozen = false;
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
        As(players.size() - 1, [&](tools::Hand& hand) { ComeHome(hand, name); });
    }
    void Quit(std::size_t who) { players[who].reset(); }             // its connection goes with it
    void Freeze(std::size_t who) { players[who]->isFrozen = true; }  // and says nothing more

    // What is called meanwhile happens in that player's game.
    template<class F> void As(std::size_t who, F act)
    {
        const engine::Engine::Turn turn(players[who]->stage.Engine());
        act(players[who]->hand);
    }
    template<class F> void AsAll(F act)
    {
        for (std::size_t who = 0; who < players.size(); ++who) {
            if (players[who] && !players[who]->isFrozen) As(who, act);
        }
    }

    void Frame()
    {
        rooms.Tick(frame);
        testTime = testTime.AddSeconds(frame);
        for (const auto& player : players) {
            if (player && !player->isFrozen) player->stage.Frame();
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
