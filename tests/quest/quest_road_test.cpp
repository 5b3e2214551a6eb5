/*
 * Walks a player through the menus around a run: the quest page, the choice of a party, the start,
 * and the result. The tests prepare the user's state or a finished result by hand, tap through the
 * screens as a player would, and compare the visible text. The screens take what they show from
 * the shared state, so that has to be set before they are opened. Waits between taps let a screen
 * settle, as its text is compared word for word.
 */
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/data/models/enemy.h"
#include "game/data/models/quest.h"
#include "game/quest/view/quest_detail_dialog.h"
#include "game/result/quest_result_params.h"
#include "game/session/session_manager.h"
#include "game/ui/menu_transition_controller.h"
#include "game/ui/orvane_loading.h"
#include "tests/ingame/on_the_road.h"

using namespace Orvane;

// The local record unlocks the second quest, so it can be started, and the server then refuses.
// The dialog must still be there afterwards and no session left over.
TEST_F(OnTheRoad, ARefusedRunLeavesThePlayerWhereHeMayTryAgain)
{
    State().CurrentUser.Quest.QuestRecords["QST1001001"].ClearCount = 1;  // which the server doesn't know of
    auto& status = State().CurrentUser.Status;
    status.Token = State().GetQuestByID("QST1001002")->StaminaCost;  // just enough: he isn't asked for more
    status.TokenRecoverTime = State().CurrentUser.LastLoginDate;
    OpenDeckFor("QST1001002");
    EXPECT_EQ(Says("QuestConfirmDialog"),
              "出発 NEW 迷子のことづてに出発します。 トークン 10 0 助っ人なしでも、だいじょうぶ。 やめる 出発する");
    // The second attempt shows that the first refusal left nothing behind that blocks a new start.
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
    // The caption of the last button stands in brackets while the quest is locked, and without
    // them further down, once it has opened.
    EXPECT_EQ(Says("Menu_Quest"),
              "クエスト 200/200 ノーマル スペシャル NEW 迷子のことづて "
              "「とどけて」とだけ書かれた手紙。あて名は、風にきいて。 ゴロベエ 苦手 1/1体目 めやすの戦力 3,000 "
              "トークン 10 x30 "
              "初回 x1 初回 x4 x5 すべて この道がひらくのは クエスト「朝いちばんの鐘」をクリアする (編成へ)");

    // He has cleared the one before it, and one of its missions.
    auto& first = State().CurrentUser.Quest.QuestRecords["QST1001001"];
    first.ClearCount = 1;
    first.LatestSuccededTimeStamp = State().CurrentUser.LastLoginDate;
    first.QuestMissions = {{State().GetQuestByID("QST1001001")->QuestMissions.at(0).ID, MissionState::Claimed}};
    stage->hand.Tap("Menu_Quest/HomeButton");
    stage->hand.WaitFor("Menu_Home");
    stage->hand.WaitUntilGone("RaycastBlock");
    // The cleared quest is selected, yet the page opens on the one that has just become available.
    // It takes a swipe to get to the selected one.
    QuestHelper::SelectQuest(State().GetQuestByID("QST1001001"));
    stage->hand.Tap("OpenToQuestChoice");
    stage->hand.WaitFor("Menu_Quest");
    stage->Pass(1s);
    EXPECT_EQ(Says("Menu_Quest"),
              "クエスト 200/200 ノーマル スペシャル NEW 迷子のことづて "
              "「とどけて」とだけ書かれた手紙。あて名は、風にきいて。 ゴロベエ 苦手 1/1体目 めやすの戦力 3,000 "
              "トークン 10 x30 "
              "初回 x1 初回 x4 x5 すべて 3分以内にゴールする x5 敵を10体たおしてゴールする x2 "
              "しかけに当たるのは3回まで x3 編成へ");
    stage->hand.Swipe("right", "QuestBannerController");
    stage->Pass(1s);
    EXPECT_EQ(Says("Menu_Quest"),
              "クエスト 200/200 ノーマル スペシャル NEW 朝いちばんの鐘 "
              "鐘が鳴らないと、パンも焼けない。鐘楼まで、ひとっ走り。 ボスはいない。\n鐘まで走ろう。 めやすの戦力 "
              "2,800 トークン 10 x30 x5 x4 x5 すべて 3分以内にゴールする x5 敵を10体たおしてゴールする x2 "
              "しかけに当たるのは3回まで x3 編成へ");
    const auto count = [this](const char* mark) {
        // Marks that are hidden are not counted.
        return std::ranges::count_if(stage->World().FindAllByName(mark), &engine::Entity::IsActive);
    };
    EXPECT_EQ(count("ReceivedImage"), 3);
    EXPECT_EQ(count("ClearStarObject"), 1);

    // Where nothing new has opened, he finds the quest that he has left.
    State().CurrentUser.Quest.QuestRecords["QST1001002"].ClearCount = 1;
    stage->hand.Tap("Menu_Quest/HomeButton");
    stage->hand.WaitFor("Menu_Home");
    stage->hand.WaitUntilGone("RaycastBlock");
    QuestHelper::SelectQuest(State().GetQuestByID("QST1001001"));
    stage->hand.Tap("OpenToQuestChoice");
    stage->hand.Expect("朝いちばんの鐘", "Menu_Quest/QuestName");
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
    // Checked in each frame, so that a gap between the two calls, in which a tap could get
    // through, ends the test at once.
    while (Shows("Menu_DeckSelect")) {
        ASSERT_TRUE(OrvaneLoading::IsNowLoading());
        stage->Frame();
    }
    EXPECT_TRUE(Shows("Menu_Quest"));
}

TEST_F(OnTheRoad, AnEventsQuestsStandBehindItsButtonOnly)
{
    auto& hand = stage->hand;
    // Looked up again at each call, because the page changes with tabs and swipes.
    const auto shown = [&] { return stage->World().FindByName("QuestName")->Get<engine::Label>()->Text(); };
    QuestHelper::SelectQuest(State().GetQuestByID("QST6002002"));
    hand.Tap("OpenToQuestChoice");
    hand.Tap("Tips/CloseButton");
    hand.Expect("二の辻", "QuestName");

    hand.Tap("TabGroup/Special");
    stage->Pass(1s);
    // Twelve steps through the special quests: the event's name must not turn up on the way.
    for (int quest = 0; quest < 12; ++quest) {
        EXPECT_EQ(shown().find("ちょうちん祭り"), std::string::npos);
        hand.Swipe("left", "QuestBannerController");
        stage->Pass(1s);
    }
}

TEST_F(OnTheRoad, ATeamsHostFindsTheTowerWhereHeLeftIt)
{
    // The selected quest decides which tower the team page shows, so it is set before the page is
    // opened.
    QuestHelper::SelectQuest(State().GetQuestByID("QST6004102"));
    stage->Run(MenuTransitionController::Instance().Open("TeamQuest"));
    stage->hand.Expect("西風の塔", "TowerTitle");
}

TEST_F(OnTheRoad, TheResultTellsWhatARunHasBrought)
{
    // Taps on until the named page shows, at most eight times, then waits six seconds for the
    // numbers to settle. On a page that is already open it taps nothing, so it can be called twice
    // for the same one.
    const auto page = [this](const char* name) {
        for (int i = 0; i < 8 && !Shows(name); ++i) {
            stage->hand.Tap("ResultMenu/NextButton");
            stage->Frames(2);
        }
        stage->Pass(6s);
        return Says("ResultMenu");
    };
    const auto open = [this](const std::shared_ptr<QuestResultParams>& result) {
        // The result has to be in the state before the scene is loaded, which reads it from there.
        State().QuestResultParam = result;
        QuestHelper::SelectQuest(result->Quest);
        engine::LoadSceneFile("Result");
        stage->hand.WaitFor("ResultMenu/NextButton");
    };
    const auto run = std::make_shared<QuestResultParams>();
    run->Quest = State().GetQuestByID("QST1001001");
    run->IsClear = true;
    run->ClearTime = 125;
    run->NormalCoin = 1234;
    run->RedCoin = 7;
    run->ChallengeMax = 10;
    run->ChallegneCount = 3;
    run->PlayerLevel.Experience = 40;
    auto& reply = run->Respond.QuestResult;
    reply.IsConsumedToken = true;
    // The total is made of the two rewards, 1300 + 35 = 1335. The coins picked up, 1234 and 7, are
    // shown beside them but not added.
    reply.YellowCoinReward = 1300;
    reply.RedCoinReward = 35;
    reply.Status = State().CurrentUser.Status;
    // He had 40 before the run, so the page shows +160. With 70 of 110 reached at 200, level 3
    // begins at 130.
    reply.Status->EXP = 200;
    open(run);
    EXPECT_EQ(page("CoinPage"), "クリア！ 朝いちばんの鐘 02:05 ひろったコイン ×1,234 ×1,300 ×7 ×35 合計 ×1,335 つぎへ");
    EXPECT_EQ(page("ChallengePage"), "クリア！ 朝いちばんの鐘 02:05 チャレンジ  3/10 つぎへ");
    EXPECT_EQ(page("RewardPage"),
              "クリア！ 朝いちばんの鐘 02:05 レベル 3 レベルアップ！ +160 70/110 入手アイテム "
              "おみやげは、つぎのお楽しみ。 つぎへ");

    const auto fight = std::make_shared<QuestResultParams>(*run);
    fight->Quest = State().GetQuestByID("QST6001002");
    // Both scores are doubled for the difficulty: (20000 + 500) x 2 = 41000.
    fight->BossResult = {.BaseScore = 20000, .ClearTimeScore = 500};
    auto& best = State().CurrentUser.Score.HighScores["EVN1000001"].Scores["QST6001002"];
    // A total equal to the best on record is announced as a new record, and one that is a point
    // short is not.
    for (const int record : {41000, 41001}) {
        best = record;
        open(fight);
        page("BossPage");
        EXPECT_EQ(stage->World().FindByName("BossPage/RankImage")->Get<engine::Image>()->Picture().address,
                  "common/rank_b.png");
        EXPECT_EQ(
            page("BossPage"),
            std::string(
                "クリア！ ガランドウ大決戦 中級 02:05 スコア たたかい 20,000 はやさ +500 むずかしさ x2 合計 41,000 ") +
                (record == 41000 ? "新記録 " : "") + "つぎへ");
    }
}

TEST_F(OnTheRoad, ATowersScoreIsCountedBeforeOneGoesOn)
{
    const auto result = std::make_shared<QuestResultParams>();
    result->Quest = State().GetQuestByID("QST6004101");
    result->IsClear = true;
    result->Respond.QuestResult.IsConsumedToken = true;
    auto& tower = result->TowerResult.emplace();
    // The parts make 1000 + 400 + 200 = 1600 for this run, while 5600 is the sum over the runs so
    // far.
    tower.Result.Score = {
        .TotalScore = 5600, .AddScore = 1600, .BaseScore = 1000, .ClearTimeBonus = 400, .EventBonus = 200};
    tower.Result.TotalScoreRanking.Rank = 12;
    tower.RushDamage = 700;
    // The best was 900 before and still is, since this run brought 700, so no record is announced.
    tower.Result.BestRushDamageRanking = {.Rank = 3, .Score = 900, .BeforeScore = 900};
    State().QuestResultParam = result;
    engine::LoadSceneFile("Result");
    stage->hand.WaitFor("NextButton");
    const auto next = stage->World().FindByName("NextButton")->Get<engine::Button>();
    for (int page = 0; page < 6 && !Shows("TowerPage"); ++page) {
        stage->hand.Tap("NextButton");
        stage->Frames(2);
    }
    ASSERT_TRUE(Shows("TowerPage"));
    // The button is locked while the points are counted up, so the page can't be skipped.
    EXPECT_FALSE(next->IsInteractable());
    stage->Pass(5s);
    EXPECT_TRUE(next->IsInteractable());
    EXPECT_EQ(Says("TowerPage"),
              "たたかい 1,000 はやさ 400 イベント 200 今回 1,600 累計 5,600 順位 12<size=40>位</size>");
    stage->hand.Tap("NextButton");
    stage->Pass(5s);
    EXPECT_EQ(Says("DamagePage"), "ラッシュダメージ 今回 700 最高記録 900 順位 3<size=40>位</size>");
    EXPECT_FALSE(Shows("DamagePage/NewRecordIcon"));  // as good as before isn't better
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

    using enum Models::Attributes;
    // Fire, water and tree form a ring, and light and darkness are weak to each other. Without an
    // attribute the list still holds one entry, Nothing.
    for (const auto& [attribute, weakness] : {std::pair(Fire, Water),
                                              {Water, Tree},
                                              {Tree, Fire},
                                              {Light, Darkness},
                                              {Darkness, Light},
                                              {Nothing, Nothing}}) {
        Models::Enemy boss;
        boss.Attributes = attribute;
        EXPECT_EQ(Quest::Models::QuestBossInformation(boss).WeakElements, std::vector{weakness}) << Name(attribute);
    }
    hand.Tap("QuestDetailDialog/CloseButton");
    hand.WaitUntilGone("QuestDetailDialog");
}

TEST_F(OnTheRoad, WithoutTokensOneIsAskedAndMayRunForNothing)
{
    State().CurrentUser.Status.Token = 0;
    State().CurrentUser.Status.TokenRecoverTime = State().CurrentUser.LastLoginDate;
    OpenDeckFor("QST1001001");
    stage->hand.Tap("MatchmakingStart");
    // Cancelling declines the recovery, not the run, which goes ahead without tokens.
    stage->hand.Tap("RecoverTokenConfirmDialog/CancelButton");
    // A run is played through before the result appears, hence the long limit.
    stage->hand.WaitFor("ResultMenu", 240);
    EXPECT_TRUE(State().QuestResultParam->IsClear);
    // The clearance counts although no tokens were there to pay for it.
    EXPECT_EQ(State().CurrentUser.Quest.QuestRecords["QST1001001"].ClearCount, 1);
}
