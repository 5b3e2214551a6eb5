/*
 * Drives the home screen through the AtHome fixture's stage and checks what the player gets to
 * see: badges, banners, dialogs, menus and ribbons. Most tests change State() first, then come
 * home again with GoAndComeBack() or LoadSceneFile("Home"), and let some time or frames pass
 * before they look. What one visit leaves in the state, the preferences or the singletons is still
 * there at the next, so the order of visits within a test matters.
 */
#include "engine/app/open_address.h"
#include "engine/core/log.h"
#include "engine/ui/canvas_group.h"
#include "framework/prefs/player_prefs.h"
#include "game/data/mission_data.h"
#include "game/data/models/mission.h"
#include "game/data/models/quest.h"
#include "game/home/home_banner_scroll_view.h"
#include "game/result/quest_result_params.h"
#include "game/session/session_manager.h"
#include "game/shop/shop_menu.h"
#include "game/sound/sound_player.h"
#include "game/ui/fade_controller.h"
#include "tests/home/at_home.h"
#include "tests/rooms/room_stage.h"
#include "tests/support/log_lines.h"

using namespace Orvane;

TEST_F(AtHome, ComingBackKeepsTheMusicAndRenewsTheBadges)
{
    EXPECT_TRUE(Shows("MailBadge"));
    // The mails and the Badge record are both emptied, so that neither can keep the badge lit.
    State().CurrentUser.Mails.clear();
    State().CurrentUser.Badge = {};
    GoAndComeBack();
    EXPECT_FALSE(Shows("MailBadge"));
    EXPECT_TRUE(SoundPlayer::Instance().IsPlayingBGM("bgm_home"));
    // A dialog that opens late gets three seconds to appear; without them the checks below could
    // pass just because nothing had opened yet.
    stage->Pass(3s);
    for (const auto* told : {"LoginBonusDialog", "LoginAnnounceWindow", "NoticeListDialog"}) EXPECT_FALSE(Shows(told));
}

TEST_F(AtHome, TheBannersTurnRoundAndRound)
{
    const auto view = stage->World().Find<HomeBannerScrollView>();
    // One step more than there are items, so that the banners have to wrap: with 3 items, i runs
    // from 0 to 3 and OnNext() is called four times.
    for (std::size_t i = 0; i <= view->Items().size(); ++i) {
        view->OnNext();
        stage->Pass(0.5s);
        EXPECT_TRUE(Shows("BannerButton")) << i;
    }
}

TEST_F(AtHome, ABannerWhoseScreenFailsGivesTheButtonsBack)
{
    const LogLines expected;
    // With the shop menus gone before the banner opens, its way to SceneType::Shop has no ShopMenu
    // to end at.
    for (const auto& menu : stage->World().FindAll<ShopMenu>()) menu->Self().Destroy();
    Models::HomeBannerData banner;
    banner.TransitionType = SceneType::Shop;
    stage->World().Find<HomeBannerScrollView>()->SharedContext().Open(banner);
    // This round trip is itself the check: it needs working buttons, so it comes after the failed
    // banner.
    GoAndComeBack();
}

TEST_F(AtHome, TheBackKeyAsksBeforeItLeadsToTheTitle)
{
    stage->hand.Press("escape");
    stage->hand.Tap("No");
    // The box has to be gone before Escape is pressed again, or the key would meet the old
    // question while it still closes.
    stage->hand.WaitUntilGone("MessageBox");
    EXPECT_TRUE(Shows("Menu_Home"));
    stage->hand.Press("escape");
    stage->hand.Tap("Yes");
    stage->hand.WaitFor("TapToStart");
}

TEST_F(AtHome, AHostWhoCallsAndGoesLeavesNobodyInTheDark)
{
    RoomStage rooms;
    // Each frame of the stage also passes one frame in the rooms, so the Pass() calls below move
    // both along together.
    EveryFrame().Subscribe([&](Unit) { rooms.Pass(RoomStage::frame); }).AddTo(stage->life);
    SessionManager::SetAccess(rooms.Access("P0"));
    auto& manager = SessionManager::Instance();
    stage->Run(manager.TryConnect());
    auto& host = rooms.Join("P1", manager.MatchingVersion()).client;
    stage->Pass(0.2s);
    host.ChangeSelf({{"IsTeamMember", ""}});
    host.Create({"TEAM", "", 4, true, {{"QUEST_ID", ""}, {"IsTeamSession", 0}}, {}, {}});
    stage->Pass(0.2s);
    stage->Run(manager.JoinTeamSession({"TEAM"}));

    host.Raise(1, "InGame", engine::net::Receivers::All);
    // The host is lost only once the iris has appeared. Leaving earlier would not test a cover
    // that is already on its way.
    stage->hand.WaitFor("IrisInOut");
    manager.StartLeaving(Session::DestroyCause::LeftHost);
    stage->Pass(3s);
    EXPECT_FALSE(FadeController::Instance().IsActiveIris());
    GoAndComeBack();
}

TEST_F(AtHome, AfterARunTheMenuOfItsQuestOpens)
{
    const struct {
        Models::QuestType type;
        const char* menu;
    } runs[] = {{Models::QuestType::TreasureHunter, "Menu_TreasureHunter"},
                {Models::QuestType::TrialTower, "Menu_TrialTower"},
                {Models::QuestType::Normal, "Menu_Quest"}};
    for (const auto& [type, menu] : runs) {
        const auto quest = std::make_shared<Models::Quest>();
        quest->Type = type;
        State().SelectedQuest = quest;
        // The quest and the flag are set anew in each round, because one visit home may use up
        // what the next one needs.
        State().IsPrevSceneInGame = true;
        LoadSceneFile("Home");
        stage->Frames(3);
        EXPECT_TRUE(Shows(menu));
        EXPECT_FALSE(Shows("Menu_Home"));
    }
    // Nothing is set before this load, so Menu_Home can show only if the visit before has used up
    // what led to the quest's menu.
    LoadSceneFile("Home");
    stage->Frames(3);
    EXPECT_TRUE(Shows("Menu_Home"));
}

TEST_F(AtHome, TheRibbonTellsOnlyOfMoreClearedMissionsThanEver)
{
    const auto clear = [this](int count) {
        State().Missions.clear();
        for (int i = 0; i < count; ++i) {
            MissionData mission;
            mission.UserMission.Status = static_cast<int>(MissionState::Cleared);
            mission.MissionMaster = std::make_shared<Models::Mission>();
            State().Missions.push_back(std::make_shared<MissionData>(mission));
        }
        GoAndComeBack();
        stage->Pass(1s);
        // The alpha tells whether the ribbon is seen. Its entity has to exist in both cases, since
        // the result of FindByName() is used at once.
        return stage->World().FindByName("ClearedMissionTelop")->Get<CanvasGroup>()->Alpha() > 0;
    };
    // The count is read, not assumed, because earlier visits may have stored one. If it is 3, then
    // 4 shows the ribbon, 3 doesn't, 4 again doesn't because the stored highest count has not
    // dropped, and 5 does.
    const int known = PlayerPrefsStaticInstance::GetInt("ClearedMissionCountKey");
    EXPECT_TRUE(clear(known + 1));
    EXPECT_FALSE(clear(known));
    EXPECT_FALSE(clear(known + 1));
    EXPECT_TRUE(clear(known + 2));
}

TEST_F(AtHome, TheRibbonTellsOfEachNewHomeStageOnce)
{
    const auto isToldAtLevel = [this](int level) {
        State().CurrentUser.Status.LV = level;
        GoAndComeBack();
        stage->Pass(1s);
        return stage->World().FindByName("ReleaseHomeStageTelop")->Get<CanvasGroup>()->Alpha() > 0;
    };
    // The levels lie on both sides of two limits: going from 4 to 5 and from 9 to 10 shows the
    // ribbon, while 9 brings nothing beyond what was told at 5.
    EXPECT_FALSE(isToldAtLevel(4));
    EXPECT_TRUE(isToldAtLevel(5));
    EXPECT_FALSE(isToldAtLevel(9));
    EXPECT_TRUE(isToldAtLevel(10));
}

TEST_F(AtHome, AReviewIsAskedForOnceAfterTenClearedQuests)
{
    std::string opened;
    SetAddressOpener([&](const std::string& address) { opened = address; });
    State().ContactUsURL = "https://example.com/support";
    const auto comeHome = [this](bool isClear, int clears) {
        State().QuestResultParam = std::make_shared<QuestResultParams>();
        State().QuestResultParam->IsClear = isClear;
        State().CurrentUser.Quest.QuestRecords["QST1"].ClearCount = clears;
        LoadSceneFile("Home");
        stage->Pass(3s);
        return Shows("PromoteReviewDialog");
    };
    // Nine clears are too few, and ten don't count after a failed run. A cleared run with ten
    // asks, and the eleventh must not ask again.
    EXPECT_FALSE(comeHome(true, 9));
    EXPECT_FALSE(comeHome(false, 10));
    EXPECT_TRUE(comeHome(true, 10));
    Shoot("review");
    stage->hand.Tap("PromoteReviewDialog/CloseButton");
    EXPECT_TRUE(opened.starts_with("https://example.com/support?id=")) << opened;
    EXPECT_EQ(opened.find("&p="), opened.npos);
    EXPECT_FALSE(comeHome(true, 11));
}
