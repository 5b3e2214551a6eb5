#pragma once

#include <filesystem>
#include <functional>
#include <source_location>

#include "engine/app/preferences.h"
#include "game/quest/quest_helper.h"
#include "service/rooms/room_service.h"
#include "tests/coop/way_home.h"

// Players with a whole game each. They share the services, the rooms and the test's clock.
class Friends : public testing::Test {
protected:
    static constexpr double frame = 1 / 60.0;
    static constexpr const char* names[] = {"ももた", "そらまめ", "はるおさん", "みそしる"};

    struct Player {
        Player(Friends& all, const std::string& name)
            : stage({.content = all.content, .data = all.data.empty() ? "" : all.data + "/" + name}),
              hand([&all] { all.Frame(); })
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
    ~Friends() override { QuitAll(); }

    // Another one comes home and has read what there was to read.
    void Join(const std::string& name)
    {
        players.push_back(std::make_unique<Player>(*this, name));
        As(players.size() - 1, [&](tools::Hand& hand) { ComeHome(hand, name); });
    }
    void Gather(int count)
    {
        for (int i = 0; i < count; ++i) players.push_back(std::make_unique<Player>(*this, names[i]));
        for (const auto& step : StepsHome()) AsAll(step);
        int called = 0;
        AsAll([&](tools::Hand&) {
            Orvane::UserConfig::UpdateDisplayName(Orvane::gv::Instance().CurrentUser.UserID(), names[called++])
                .Subscribe()
                .Detach();
        });
        Pass(3);
    }
    void Quit(std::size_t who) { players[who].reset(); }  // its connection goes with it
    // What his device would still have written is lost, too.
    void Kill(std::size_t who)
    {
        namespace fs = std::filesystem;
        const auto own = data + "/" + names[who], copy = own + " as it was";
        fs::copy(own, copy, fs::copy_options::recursive);
        Quit(who);
        fs::remove_all(own);
        fs::rename(copy, own);
    }
    void QuitAll()
    {
        while (!players.empty()) players.pop_back();
    }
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
    // Until it is so for everybody.
    template<class F>
    void Await(F isSo, double seconds = 200, std::source_location asked = std::source_location::current())
    {
        std::string late;
        for (double left = seconds; left > 0; left -= frame, Frame()) {
            late.clear();
            for (std::size_t who = 0; who < players.size(); ++who) {
                if (!players[who] || players[who]->isFrozen) continue;
                As(who, [&](tools::Hand&) { late += isSo() ? "" : engine::Format(" {0}", who); });
            }
            if (late.empty()) return;
        }
        throw engine::TimeoutException(engine::Format("{0}:{1}: after {2} s it still isn't so for players{3}",
                                                      asked.file_name(), asked.line(), seconds, late));
    }

    // All of them are on their way to the same quest, and look for company. Those who do so at once all find nobody at
    // first.
    void SearchFor(const char* quest, bool atOnce = false)
    {
        using namespace Orvane;
        AsAll([&](tools::Hand& hand) {
            hand.Tap("OpenToQuestChoice");
            hand.Tap("OpenToDeckSelect");
            hand.WaitFor("Menu_DeckSelect");
            Pass(0.6);
            hand.Tap("Menu_DeckSelect/OKButton");
            Pass(0.6);
            QuestHelper::SelectQuest(gv::Instance().GetQuestByID(quest));
            engine::PlainPreferences().Set(gv::Saved_Quest, engine::Json(quest));
            gv::Instance().MatchmakeSettings.Set(MatchmakeSettings::CreateRandomMatchmake());
        });
        areRoomsBusy = atOnce;
        AsAll([](tools::Hand& hand) { hand.Tap("MatchmakingStart"); });
        areRoomsBusy = false;
        AsAll([](tools::Hand& hand) { hand.WaitFor("MatchingWindow"); });
    }

    void Frame()
    {
        if (!areRoomsBusy) rooms.Tick(frame);
        testTime = testTime.AddSeconds(frame);
        for (const auto& player : players) {
            if (player && !player->isFrozen) player->stage.Frame();
        }
        if (afterFrame) afterFrame();
    }
    void Pass(double seconds)
    {
        for (double left = seconds; left > 1e-6; left -= frame) Frame();
    }

    TemporaryFolder folder;
    std::shared_ptr<service::Services> services;
    service::RoomService rooms{[this](const std::string& ticket) { return services->PlayerOf(ticket); }};
    std::vector<std::unique_ptr<Player>> players;
    bool areRoomsBusy = false;  // and answer later, all at once
    std::function<void()> afterFrame;
    std::string content = "content";  // of whoever joins from now on
    std::string data;                 // where his device keeps what it knows, below his name; empty: nowhere

    // Of the services. What they know lies in the folder, or nowhere.
    static service::Settings Settings(const std::string& content = "content", const std::string& folder = "")
    {
        auto settings = TestSettings(folder);
        settings.Content = content;
        settings.IsTutorialSkipped = true;
        return settings;
    }
};
