#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "game/coop/session_manager.h"
#include "game/data/models/quest.h"
#include "game/quest/result/quest_result_params.h"
#include "game/quest/view/quest_detail_dialog.h"
#include "game/ui/menu_transition_controller.h"
#include "game/ui/orvane_loading.h"
#include "tests/ingame/on_the_road.h"

using namespace Orvane;

TEST_F(OnTheRoad, ARefusedRunLeavesThePlayerWhereHeMayTryAgain)
{
    State().CurrentUser.Quest.QuestRecords["QST1001001"].ClearCount = 1;  // which the server doesn't know of
    auto& status = State().CurrentUser.Status;
    status.Token = State().GetQuestByID("QST1001002")->StaminaCost;  // just enough: he isn't asked for more
    status.TokenRecoverTime = State().CurrentUser.LastLoginDate;
    OpenDeckFor("QST1001002");
    for (int attempt = 0; attempt < 2; ++attempt) {
        stage->hand.Tap("MatchmakingStart");
        Read("クエストの参加条件を満たしていない");
        stage->hand.WaitUntilGone("MatchingWindow");
        stage->Pass(1s);
        EXPECT_TRUE(Shows("QuestConfirmDialog"));
        EXPECT_FALSE(SessionManager::Instance().CurrentSession().Value());
    }
}

TEST_F(OnTheRoad, WhatIsLockedSaysWhatOpensItAndCantBeStarted)
{
    QuestHelper::SelectQuest(State().GetQuestByID("QST1001002"));
    stage->hand.Tap("OpenToQuestChoice");
    stage->hand.Tap("Tips/CloseButton");
    stage->hand.Expect("クリア", "ReleaseConditions/ConditionText");
    EXPECT_FALSE(stage->World().FindByName("OpenToDeckSelect")->Get<engine::Button>()->IsInteractable());
}

// Two services are told of it, one after the other.
TEST_F(OnTheRoad, NothingCanBeTappedUntilTheChosenPartyIsSaved)
{
    auto& hand = stage->hand;
    hand.Tap("OpenToQuestChoice");
    hand.Tap("Tips/CloseButton");
    hand.Tap("OpenToDeckSelect");
    hand.Tap("SelectPartyButtons/P2");
    stage->Pass(1s);
    services->Trouble.Delay = 1;
    hand.Tap("Menu_DeckSelect/BackButton");
    while (Shows("Menu_DeckSelect")) {
        ASSERT_TRUE(OrvaneLoading::IsNowLoading());
        stage->Frame();
    }
    EXPECT_TRUE(Shows("Menu_Quest"));
}

TEST_F(OnTheRoad, AnEventsQuestsStandBehindItsButtonOnly)
{
    auto& hand = stage->hand;
    const auto shown = [&] { return stage->World().FindByName("QuestName")->Get<engine::Label>()->Text(); };
    QuestHelper::SelectQuest(State().GetQuestByID("QST6002002"));
    hand.Tap("OpenToQuestChoice");
    hand.Tap("Tips/CloseButton");
    hand.Expect("二の辻", "QuestName");

    hand.Tap("TabGroup/Special");
    stage->Pass(1s);
    for (int quest = 0; quest < 12; ++quest) {
        EXPECT_EQ(shown().find("ちょうちん祭り"), std::string::npos);
        hand.Swipe("left", "QuestBannerController");
        stage->Pass(1s);
    }
}

TEST_F(OnTheRoad, ATeamsHostFindsTheTowerWhereHeLeftIt)
{
    QuestHelper::SelectQuest(State().GetQuestByID("QST6004102"));
    stage->Run(MenuTransitionController::Instance().Open("TeamQuest"));
    stage->hand.Expect("西風の塔", "TowerTitle");
}

TEST_F(OnTheRoad, ATowersScoreIsCountedBeforeOneGoesOn)
{
    const auto result = std::make_shared<QuestResultParams>();
    result->Quest = State().GetQuestByID("QST6004101");
    result->IsClear = true;
    result->Respond.QuestResult.IsConsumedToken = true;
    result->TowerResult.emplace().Result.Score = {.TotalScore = 1000, .AddScore = 1000, .BaseScore = 1000};
    State().QuestResultParam = result;
    engine::LoadSceneFile("Result");
    stage->hand.WaitFor("NextButton");
    const auto next = stage->World().FindByName("NextButton")->Get<engine::Button>();
    for (int page = 0; page < 6 && !Shows("TowerPage"); ++page) {
        stage->hand.Tap("NextButton");
        stage->Frames(2);
    }
    ASSERT_TRUE(Shows("TowerPage"));
    EXPECT_FALSE(next->IsInteractable());
    stage->Pass(5s);
    EXPECT_TRUE(next->IsInteractable());
}

TEST_F(OnTheRoad, ATeamReadsWhatAwaitsItInAQuest)
{
    auto& hand = stage->hand;
    const auto dialog = stage->Clone<Quest::View::QuestDetailDialog>("Quest/QuestDetailDialog");
    stage->Run(dialog->Open(std::make_shared<const Quest::Models::Quest>(State().GetQuestByID("QST1001003"))));
    Shoot("shots/quest_details");
    hand.Expect("晴れぎらいの王さま", "QuestDetailDialog/Caption");
    hand.Expect("ドンヨリ", "BossName");
    EXPECT_FALSE(Shows("NoBoss"));
    hand.Tap("QuestDetailDialog/CloseButton");
    hand.WaitUntilGone("QuestDetailDialog");
}

TEST_F(OnTheRoad, WithoutTokensOneIsAskedAndMayRunForNothing)
{
    State().CurrentUser.Status.Token = 0;
    State().CurrentUser.Status.TokenRecoverTime = State().CurrentUser.LastLoginDate;
    OpenDeckFor("QST1001001");
    stage->hand.Tap("MatchmakingStart");
    stage->hand.Tap("RecoverTokenConfirmDialog/CancelButton");
    stage->hand.WaitFor("ResultMenu", 240);
    EXPECT_TRUE(State().QuestResultParam->IsClear);
    EXPECT_EQ(State().CurrentUser.Quest.QuestRecords["QST1001001"].ClearCount, 1);
}
