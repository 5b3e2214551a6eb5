#include "game/coop/session_manager.h"
#include "game/data/gv.h"
#include "game/ingame/in_game.h"
#include "game/quest/quest_helper.h"
#include "game/quest/result/quest_result_params.h"
#include "game/run/run_coordinator.h"
#include "game/run/stage_timer.h"
#include "game/server/backend_api.h"
#include "service/rooms/room_service.h"
#include "tests/game_ui/way_in.h"

using namespace Orvane;

namespace {

// Whole games of several players beside each other, with the same services. Whoever has his turn sees his own world.
class Games {
public:
    explicit Games(int count)
    {
        auto settings = TestSettings();
        settings.IsTutorialSkipped = true;
        services = std::make_shared<service::Services>(settings);
        for (int i = 0; i < count; ++i) {
            all.push_back(std::make_unique<TestStage>());
            service::AnswerInProcess(engine::Own<ServerSettings>().Address, services);
            SessionManager::SetAccess(
                {[this] { return rooms.Connect(); }, [] { return BackendAPI::Current().SessionTicket; }});
            UserConfig::AgreeTermsOfService();
            OthersDataVersions::UpdateTermOfService(testTime);
            PlayerPrefsStaticInstance::SetInt("Prologue", 0);
            engine::LoadSceneFile("Startup");
        }
    }
    ~Games()
    {
        while (!all.empty()) all.pop_back();
    }

    void Frame()
    {
        rooms.Tick(1.0 / 60);
        for (const auto& one : all) one->Frame();
    }
    template<class F> void Each(F act)
    {
        for (std::size_t i = 0; i < all.size(); ++i) {
            const engine::Engine::Turn turn(all[i]->Engine());
            act();
        }
    }
    template<class F> void Await(F isSo)
    {
        for (int frames = 0; frames < 60 * 200; ++frames, Frame()) {
            bool isAll = true;
            Each([&] { isAll = isAll && isSo(); });
            if (isAll) return;
        }
        FAIL() << "it doesn't come to that";
    }

    // From the title into one room, and from there towards the run.
    void SetOff()
    {
        Each([&] {
            hand.Tap("TapToStart", 20);
            hand.WaitFor("Menu_Home");
            for (const char* news :
                 {"CloseGetRewardDialog", "LoginBonusDialog/CloseButton", "CloseGetRewardDialog",
                  "LoginBonusDialog/CloseButton", "WindowButton", "WindowButton", "NoticeListDialog/CloseButton"}) {
                hand.Tap(news);
            }
            hand.WaitUntilGone("NoticeListDialog");
            QuestHelper::SelectQuest(gv::Instance().GetQuestByID("QST3001001"));
            hand.Tap("OpenToQuestChoice");
            hand.Tap("Tips/CloseButton");
            hand.Tap("OpenToDeckSelect");
            hand.WaitFor("Menu_DeckSelect");
            hand.Wait(0.6);
            hand.Tap("Menu_DeckSelect/OKButton");
            hand.WaitFor("MatchmakingStart");
        });
        Each([&] {
            gv::Instance().MatchmakeSettings.Set(MatchmakeSettings::CreateRandomMatchmake());
            hand.Tap("MatchmakingStart");
        });
    }
    void Kill(bool isHost)  // the host or one of the others
    {
        const auto one = std::ranges::find_if(all, [isHost](const auto& game) {
            const engine::Engine::Turn turn(game->Engine());
            return SessionManager::Instance().IsHost().Value() == isHost;
        });
        ASSERT_NE(one, all.end());
        all.erase(one);
    }

    std::shared_ptr<service::Services> services;
    service::RoomService rooms{[this](const std::string& ticket) { return services->PlayerOf(ticket); }};
    std::vector<std::unique_ptr<TestStage>> all;
    tools::Hand hand{[this] { Frame(); }};
};

RunCoordinator& Coordinator() { return RunCoordinator::Instance(); }
bool IsThere() { return bool(World::Current().Find<InGame>()); }  // behind home, a party strolls
bool IsRunning() { return IsThere() && Coordinator().WasRunning.Value(); }
bool HasFinished()
{
    if (!IsThere()) return false;
    if (Coordinator().WasRunning.Value()) Coordinator().Hp.Set(Coordinator().MaxHp.Value());
    return Coordinator().IsAllCompleted.Value();
}

struct Moment {
    const char* name;
    bool (*hasCome)();
};
std::ostream& operator<<(std::ostream& out, const Moment& moment) { return out << moment.name; }

}

// However a team's run ends, all of them read the same.
TEST(FourGames, EndTogetherWithOneResult)
{
    const struct {
        const char* how;
        void (*end)();  // as the host sees it
        bool isClear;
    } ends[] = {{"all fell", [] { Coordinator().Events.DamageEvent.OnNext({.Damage = 10'000'000}); }, false},
                {"no time was left", [] { Coordinator().StageTimer().SetupTimer(0.5f, true); }, false},
                {"won", [] {}, true}};
    for (const auto& [how, end, isClear] : ends) {
        SCOPED_TRACE(how);
        Games games(4);
        games.SetOff();
        games.Await(&IsRunning);
        games.Each([end] {
            if (SessionManager::Instance().IsHost().Value()) end();
        });
        if (isClear) games.Await(&HasFinished);
        games.Each([&] {
            games.hand.WaitFor("ResultMenu", 60);
            EXPECT_EQ(gv::Instance().QuestResultParam->IsClear, isClear);
            EXPECT_EQ(gv::Instance().QuestResultParam->Participants.size(), 4u);
        });
    }
}

TEST(FourGames, GoOnWithoutWhoGivesUp)
{
    Games games(4);
    auto& hand = games.hand;
    games.SetOff();
    games.Await(&IsRunning);
    bool hasGivenUp = false;
    games.Each([&] {
        if (SessionManager::Instance().IsHost().Value() || std::exchange(hasGivenUp, true)) return;
        hand.Tap("Display/Clock");
        hand.Tap("GiveUpButton");
        hand.Tap("MessageBox/Yes");
        hand.WaitFor("ResultMenu", 60);
    });
    games.Await([] { return !IsThere() || HasFinished(); });
    int winners = 0;
    games.Each([&] {
        hand.WaitFor("ResultMenu", 60);
        winners += gv::Instance().QuestResultParam->IsClear;
    });
    EXPECT_EQ(winners, 3);
}

class LostHost : public testing::TestWithParam<Moment> {};

TEST_P(LostHost, LeavesTheOthersAtHomeWithWhatIsTheirs)
{
    Games games(4);
    auto& hand = games.hand;
    games.SetOff();
    games.Await(GetParam().hasCome);
    if (testing::Test::HasFatalFailure()) return;

    games.Each([] { EXPECT_EQ(SessionManager::Instance().CurrentSession().Value()->Members().Items().size(), 4u); });
    games.Kill(true);
    const bool isClear = GetParam().hasCome == &HasFinished;
    games.Each([&] {
        hand.Expect("ホストとの通信が切断されました", "MessageBox/Message", 60);
        hand.Tap("MessageBox/OK");
        hand.WaitFor("Menu_Home", 60);
        EXPECT_FALSE(SessionManager::Instance().CurrentSession().Value());
        EXPECT_EQ(gv::Instance().CurrentUser.Quest.QuestRecords["QST3001001"].ClearCount, isClear);
    });
}
INSTANTIATE_TEST_SUITE_P(Anytime, LostHost,
                         testing::Values(Moment{"loading", IsThere}, Moment{"running", &IsRunning},
                                         Moment{"finishing", &HasFinished}));

TEST(LostMember, HoldsNobodyUpWhileTheOthersLoadAndStart)
{
    Games games(4);
    games.SetOff();
    games.Await(IsThere);
    games.Kill(false);
    games.Await(&IsRunning);
    games.Kill(false);
    games.Await([] { return Coordinator().ElapsedTime() > 3; });
    games.Each([] { EXPECT_EQ(Coordinator().Players().size(), 2u); });
}
