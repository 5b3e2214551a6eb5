/*
 * Plays the events from the home screen to their prizes by tapping through the real menus. Enter
 * opens an event, Win takes a run from the deck selection to a cleared result, and GoHome or
 * GoBackTo leads out again. Some tests then alter the player, in the client's State, in the stored
 * player through Change, or in both, to reach a point that would take many runs. What the screens
 * say is compared as text, so changed tables or wording show up here.
 */
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "game/data/mission_data.h"
#include "game/data/models/event.h"
#include "game/events/boss_battle_menu.h"
#include "game/state/progress.h"
#include "game/ui/common_sprite.h"
#include "game/ui/menu_transition_controller.h"
#include "tests/ingame/in_a_run.h"
#include "tests/service/change_player.h"

using namespace Orvane;

namespace {

// A player who finds at home what is on, and what it brings.
struct EventRoads : InARun {
    EventRoads() : InARun(true) {}

    // The logo is found by the event's ID. RaycastBlock has to be gone before the next tap, and
    // the event chosen must have become the current one.
    void Enter(const char* event, const char* menu)
    {
        stage->hand.Tap("EventLogos/" + std::string(event));
        stage->hand.WaitFor(menu);
        stage->hand.WaitUntilGone("RaycastBlock");
        EXPECT_EQ(State().CurrentEvent->EventID, event);
    }
    void ReadInformation()
    {
        stage->hand.Tap("WindowButton");
        stage->hand.WaitUntilGone("WindowButton");
    }
    // The caller has to have tapped the button that leads to the deck selection already; this
    // waits for that screen and goes on from there.
    void Win()
    {
        stage->hand.WaitFor("Menu_DeckSelect");
        stage->Pass(0.6s);
        stage->hand.Tap("Menu_DeckSelect/OKButton");
        stage->Pass(0.6s);
        SetOff();
        BeUnbeatable();
        EXPECT_TRUE(Result().IsClear);
    }
    void GoHome()
    {
        GoBackTo("Menu_Quest");
        // The tips do not come up every time, so they are closed only if they are there.
        if (Shows("Tips")) stage->hand.Tap("Tips/CloseButton");
        stage->hand.Tap("Menu_Quest/HomeButton");
        stage->hand.WaitFor("Menu_Home");
    }
    std::string TextOf(const char* name) { return stage->World().FindByName(name)->Get<Label>()->Text(); }

    // Changes the stored player and leaves the State of the running client as it is. A test that
    // wants both to agree has to set both.
    void Change(const std::function<void(service::Player&)>& change)
    {
        ChangePlayer(folder, State().CurrentUser.UserID(), change);
    }
};

}

TEST_F(EventRoads, ABossIsFoughtForScoresPrizesAndAPlace)
{
    auto& hand = stage->hand;
    Enter("BBE1000001", "Menu_BossBattle");
    ReadInformation();
    hand.Expect("ー", "MyBigScore");
    hand.Tap("QuestSelectButton");
    Win();
    // The number of result pages is not fixed, so this goes on until the total is shown. After 8
    // pages it gives up, and the checks below fail instead of the test hanging.
    for (int page = 0; page < 8 && !Shows("ResultMenu/TotalText"); ++page) {
        stage->Pass(2.5s);
        if (Shows("Tips")) hand.Tap("Tips/CloseButton");
        if (Shows("ResultMenu/NextButton")) hand.Tap("ResultMenu/NextButton");
    }
    const auto& score = *Result().BossResult;
    hand.Expect("+" + FormatNumber(score.ClearTimeScore, "#,0"), "TimeBonusText");
    // The time bonus is shown alone first, and the total is the base score and that bonus
    // together.
    hand.Expect(FormatNumber(score.BaseScore + score.ClearTimeScore, "#,0"), "ResultMenu/TotalText");
    hand.WaitFor("NewRecordObject");  // any is, at the first time
    GoHome();

    Enter("BBE1000001", "Menu_BossBattle");
    // Scores are kept under the EVN ID, not under the BBE ID by which the logo is found.
    const auto total = State().CurrentUser.Score.TotalScores.at("EVN1000001");
    EXPECT_GT(total, 5000);
    hand.Expect(FormatNumber(total, "#,0"), "TotalScoreText");
    // The first goals have paid at once; each is a rank.
    const auto isMet = [](const auto& goal) { return goal->UserMission.MissionStatus() == MissionState::Claimed; };
    // Ranks count from zero, so three claimed goals make rank 2.
    const auto rank = std::ranges::count_if(HighestScoreMissions("QST6001001"), isMet) - 1;
    EXPECT_EQ(stage->World().FindByName("RankImage")->Get<Image>()->Picture(), CommonSprite::GetEventRank(rank));
    Shoot("shots/event_boss");
    hand.Tap("LeaderboardButton");
    hand.WaitFor("LeaderboardRow");
    // Only one run has been won, so the leaderboard shows the same number as the running total.
    hand.Expect(FormatNumber(total, "#,0"), "MyScore");
    EXPECT_NE(TextOf("MyPosition"), "--");
    Shoot("shots/event_boss_ranking");
    EXPECT_NE(Says("LeaderboardWindow").find(" 1 ながぐつ 728,000 "), std::string::npos) << Says("LeaderboardWindow");
}

TEST_F(EventRoads, BetweenTwoPassesNothingLeadsToOne)
{
    // The passes have to go before the event is entered, since the menu below is expected without
    // its pass button.
    State().SeasonPasses.clear();
    EXPECT_EQ(stage->World().FindAllByName("BBE1000001").size(), 1u);
    Enter("BBE1000001", "Menu_BossBattle");
    ReadInformation();
    Shoot("shots/event_without_pass");
    // The x500 is the prize for a high score of 5,000 and the 50,000 is the first goal of the
    // running total. Both lists are opened below.
    EXPECT_EQ(Says("Menu_BossBattle"),
              "さびた大鐘まつり 挑戦する 泣かせたら、ハンカチね。 ガランドウ大決戦 初級 かえる ハイスコア ー "
              "ごほうび x500 累計スコア 0 つぎまで 50,000 ごほうび ミッション 0/3 交換所 いつでも ランキング");
    EXPECT_TRUE(Shows("MissionButton"));
    EXPECT_FALSE(Shows("EventPassButton"));

    auto& hand = stage->hand;
    hand.Tap("TotalScoreButton");
    stage->Pass(0.6s);
    EXPECT_EQ(Says("TotalScoreRewardDialog"),
              "累計スコアのごほうび いまの累計 0 50,000 x20 x20 200,000 x1 x30 500,000 x1 x40 1,000,000 x50 x50 "
              "3,000,000 x1 x60 10,000,000 x100 閉じる");
    hand.Tap("TotalScoreRewardDialog/CloseButton1");
    hand.WaitUntilGone("TotalScoreRewardDialog");
    hand.Tap("RankRewardButton");
    stage->Pass(0.6s);
    EXPECT_EQ(
        Says("RankRewardDialog"),
        "ハイスコアのごほうび ガランドウ大決戦 初級 ハイスコア 40,000 x30 ハイスコア 35,000 x10 ハイスコア 30,000 x2 "
        "ハイスコア 25,000 x3 ハイスコア 20,000 x5 ハイスコア 10,000 x1000 ハイスコア 5,000 x500 閉じる");
    hand.Tap("RankRewardDialog/CloseButton1");
    hand.WaitUntilGone("RankRewardDialog");

    // He comes back with a record and has had the first prizes for it.
    auto& scores = State().CurrentUser.Score;
    scores.TotalScores["EVN1000001"] = 60'000;
    scores.HighScores["EVN1000001"].Scores["QST6001001"] = 12'345;
    // Each goal is copied, marked and put in place of the old pointer in State().Missions, so the
    // objects that others may share stay unchanged.
    const auto claim = [](const MissionList& goals, std::size_t count) {
        for (std::size_t i = 0; i < count; ++i) {
            auto goal = *goals.at(i);
            goal.UserMission.Status = static_cast<int>(MissionState::Claimed);
            std::ranges::replace(State().Missions, goals.at(i), std::make_shared<MissionData>(goal));
        }
    };
    // 12,345 points reach the high score goals of 5,000 and 10,000, so two are claimed. The total
    // of 60,000 reaches only the one at 50,000.
    claim(HighestScoreMissions("QST6001001"), 2);
    claim(TotalScoreMissions(*State().CurrentEvent), 1);
    auto missions = State().GetMissionsByType(Models::MissionType::Event);
    // GetMissionsByType gives the missions of other events too, and they have to go before the
    // first is claimed, or the wrong one might be marked.
    std::erase_if(missions, [](const auto& one) { return one->MissionMaster->EventID != State().CurrentEvent->ID; });
    claim({missions.begin(), missions.end()}, 1);
    auto done = *missions.at(1);  // and not yet taken
    done.UserMission.Status = static_cast<int>(MissionState::Cleared);
    std::ranges::replace(State().Missions, missions.at(1), std::make_shared<MissionData>(done));
    // The event is left and entered again, so that the menu is opened with the changed State.
    hand.Tap("Menu_BossBattle/HomeButton");
    hand.WaitFor("Menu_Home");
    Enter("BBE1000001", "Menu_BossBattle");
    // The next high score goal is 20,000 with its x5, and 200,000 less 60,000 leaves 140,000.
    // Missions stand at 1/3 because the one that is cleared but not claimed does not count.
    EXPECT_EQ(Says("Menu_BossBattle"),
              "さびた大鐘まつり 挑戦する 泣かせたら、ハンカチね。 ガランドウ大決戦 初級 かえる ハイスコア 000,012,345 "
              "ごほうび x5 累計スコア 60,000 つぎまで 140,000 ごほうび ミッション 1/3 交換所 いつでも ランキング");
    hand.Tap("TotalScoreButton");
    stage->Pass(0.6s);
    EXPECT_EQ(Says("TotalScoreRewardDialog"),
              "累計スコアのごほうび いまの累計 60,000 50,000 x20 x20 200,000 x1 x30 500,000 x1 x40 1,000,000 x50 x50 "
              "3,000,000 x1 x60 10,000,000 x100 閉じる");
    const auto claimed = [this] {
        // The search covers the whole world and also finds inactive marks, hence the filter. A
        // dialog has to be gone before the next is counted, or its marks would be added.
        return std::ranges::count_if(stage->World().FindAllByName("ClaimedBlank"), &engine::Entity::IsActive);
    };
    EXPECT_EQ(claimed(), 1);
    hand.Tap("TotalScoreRewardDialog/CloseButton1");
    hand.WaitUntilGone("TotalScoreRewardDialog");
    hand.Tap("RankRewardButton");
    stage->Pass(0.6s);
    EXPECT_EQ(claimed(), 2);
}

TEST_F(EventRoads, ADifficultyThatIsLockedTellsWhatOpensIt)
{
    auto& hand = stage->hand;
    Enter("BBE1000001", "Menu_BossBattle");
    ReadInformation();
    hand.Tap("DifficultyButton");
    stage->Pass(0.6s);
    // All the difficulties share one name, so the second is taken by index and clicked directly.
    stage->World().FindAllByName("EventDifficultyButton").at(1)->Get<Button>()->Click();
    hand.Tap("SelectDifficultyDialog/ComfirmButton");
    hand.WaitUntilGone("SelectDifficultyDialog");
    hand.Expect("ガランドウ大決戦 中級", "Menu_BossBattle/QuestName");
    hand.Tap("QuestSelectButton");
    // An open quest leads straight to the deck selection, as in the boss test. A locked one stops
    // at Menu_Quest, where its conditions are shown.
    hand.WaitFor("Menu_Quest");
    hand.WaitUntilGone("RaycastBlock");
    if (Shows("Tips")) hand.Tap("Tips/CloseButton");
    hand.Expect("ガランドウ大決戦 中級", "Menu_Quest/QuestName");
    hand.WaitFor("ReleaseConditions");
    Shoot("shots/event_locked");
}

TEST_F(EventRoads, AChallengesPrizesComeWithTheMissionsOfAllEvents)
{
    auto& hand = stage->hand;
    Enter("CHE1000001", "Menu_Challenge");
    ReadInformation();
    hand.Tap("QuestSelectButton");
    Win();
    GoHome();

    // Two more are done and taken; this one was just done.
    Change([](service::Player& player) {
        for (auto& mission : player.Missions) {
            const bool isDone = mission.ID == "MIS4000001" || mission.ID == "MIS4000002";
            if (isDone) mission.Status = static_cast<int>(MissionState::Claimed);
        }
    });
    Enter("CHE1000001", "Menu_Challenge");
    hand.Tap("MissionButton");
    hand.WaitFor("Menu_Mission");
    hand.Tap("Tips/CloseButton");
    hand.Expect("いつでも", "MissionNode/RemainingTimeText");
    EXPECT_TRUE(stage->World().FindByName("MissionNode")->Find("ChallengeButton")->IsActive());  // until it is taken
    hand.Tap("MissionNode/ReceiveButton");
    hand.Tap("Menu_Mission/RewardDialog/OKButton");
    hand.WaitUntilGone("Menu_Mission/RewardDialog");
    hand.Tap("Menu_Mission/BackButton");

    // Both menus have a RewardDialog, so the paths name the menu. This second one belongs to the
    // challenge and comes up on the way back, after the mission's own prize was taken.
    hand.WaitFor("Menu_Challenge/RewardDialog");
    Shoot("shots/event_challenge_reward");
    hand.Tap("Menu_Challenge/RewardDialog/OKButton");
    hand.WaitUntilGone("Menu_Challenge/RewardDialog");
    // Two missions were claimed through Change and one by hand just now.
    hand.Expect("3/10", "MissionProgressText");
    EXPECT_TRUE(Shows("ChallengeReward/GetImage"));
    Shoot("shots/event_challenge");
}

TEST_F(EventRoads, ATowerIsClimbedForAPlaceInTwoRankings)
{
    auto& hand = stage->hand;
    Enter("TWG1000001", "Menu_TrialTower");
    ReadInformation();
    // No rank is shown before the first climb; after the win the dashes have to be gone.
    hand.Expect("--", "ScoreRankingButton/RankText");
    hand.Tap("EventBonusButton");
    stage->Pass(0.6s);
    // The time left is part of the text, so a different end of the event or another clock changes
    // this expectation.
    EXPECT_EQ(Says("EventBonusDialog"),
              "イベントボーナス いっしょに走ると、\n獲得できるスコアが増えます。 残り1005日11時間 Lv 30 50% Lv 30 30% "
              "Lv 30 20% ラッシュダメージには、かかりません。");
    hand.Tap("EventBonusDialog/CloseButton");
    hand.WaitUntilGone("EventBonusDialog");
    hand.Expect("1階", "StageName");
    hand.Tap("TowerView");
    hand.WaitFor("Menu_TrialTowerQuest");
    hand.WaitUntilGone("RaycastBlock");
    hand.Tap("Tips/CloseButton");
    hand.WaitUntilGone("Tips");
    hand.Expect("ドンヨリ", "HintText");
    hand.Tap("Menu_TrialTowerQuest/OpenToDeckSelect");
    Win();
    GoBackTo("Menu_TrialTower");

    EXPECT_NE(TextOf("ScoreRankingButton/RankText"), "--");
    hand.Expect("2階", "StageName");
    EXPECT_EQ(std::ranges::count_if(stage->World().FindAllByName("NextView"), &engine::Entity::IsActive), 1);
    Shoot("shots/event_tower");
    hand.Tap("ScoreRankingButton");
    hand.WaitFor("TowerRankingRow");
    stage->Pass(0.6s);
    const auto rows = stage->World().FindAllByName("TowerRankingRow/UserName");  // only those in sight exist
    // The player's name must stand in just one of the rows. The row's type is deduced here, which
    // is why Get needs the word template.
    EXPECT_EQ(std::ranges::count(rows, State().CurrentUser.Name(),
                                 [](const auto& row) { return row->template Get<Label>()->Text(); }),
              1);
    Shoot("shots/event_tower_ranking");
    hand.Tap("ScoreRankingDialog/CloseButton");
    hand.WaitUntilGone("ScoreRankingDialog");

    // The button leads to the same quest screen as the tap on the tower did before.
    hand.Tap("ClimbButton");
    hand.WaitFor("Menu_TrialTowerQuest");
}

TEST_F(EventRoads, TreasuresTurnTheWheelAndAFullSheetBringsTheNext)
{
    auto& hand = stage->hand;
    Enter("THE1000001", "Menu_TreasureHunter");
    // This event opens with a window of two pages, so ReadInformation does not fit here.
    for (int page = 0; page < 2; ++page) hand.Tap("ImageInfoWindow/CloseButton");
    hand.WaitUntilGone("ImageInfoWindow");
    hand.Tap("QuestButton");
    hand.WaitFor("Menu_TreasureHunterQuest");
    hand.WaitUntilGone("RaycastBlock");
    stage->Pass(1s);
    hand.Tap("Menu_TreasureHunterQuest/OpenToDeckSelect");
    Win();
    GoBackTo("Menu_TreasureHunter");

    // He has hunted a lot, and one cell is missing.
    const std::vector<UserTreasureHunter> medals = {{"ITM6000001", 5000}};
    // The medals are set on both sides, in the client and in the stored player, so that the screen
    // and the draw agree.
    State().CurrentUser.TreHun = medals;
    Change([&](service::Player& player) {
        player.TreHun = medals;
        // Positions 1 to 7 are open and only 8 is missing, which gives the one remaining cell and
        // the seven obtained prizes below.
        player.RouletteBingos = {{"RLB1000001", 20, {1, 2, 3, 4, 5, 6, 7}, 5, 1}};
    });
    hand.Tap("Menu_TreasureHunter/HomeButton");
    Enter("THE1000001", "Menu_TreasureHunter");
    hand.Tap("RouletteBingoButton");
    hand.Expect("シート1", "SheetName");
    hand.Expect("あと1マス", "RemainCellCount");
    Shoot("shots/event_roulette");
    hand.Tap("RewardListButton");
    stage->Pass(0.6s);
    EXPECT_EQ(Says("RewardListDialog"),
              "ごほうび一覧 1 2 x5 かねの実 ルーレット7等の報酬 x2 大がねの実 ルーレット4等の報酬 x30 オーブ "
              "ルーレット1等の報酬 x3 時のぜんまい ルーレット3等の報酬 x3 ひびき石 ルーレット6等の報酬 x1 風の便り "
              "ルーレット2等の報酬 x1000 ゴールド ルーレット8等の報酬 x3000 ゴールド ルーレット5等の報酬");
    const auto obtained = [this] {
        return std::ranges::count_if(stage->World().FindAllByName("ObtainedObject"), &engine::Entity::IsActive);
    };
    EXPECT_EQ(obtained(), 7);
    hand.Tap("RewardListDialog/NextButton");
    stage->Pass(0.6s);
    EXPECT_EQ(obtained(), 0);
    // The second sheet has the same prizes in another order and twice the amount, such as x60 for
    // x30, and none is obtained yet.
    EXPECT_EQ(Says("RewardListDialog"),
              "ごほうび一覧 1 2 x2 風の便り ルーレット2等の報酬 x6 ひびき石 ルーレット6等の報酬 x4 大がねの実 "
              "ルーレット4等の報酬 x2000 ゴールド ルーレット8等の報酬 x60 オーブ ルーレット1等の報酬 x6000 ゴールド "
              "ルーレット5等の報酬 x6 時のぜんまい ルーレット3等の報酬 x10 かねの実 ルーレット7等の報酬");
    hand.Tap("RewardListDialog/CloseButton");
    hand.WaitUntilGone("RewardListDialog");

    hand.Tap("RouletteStartButton");
    stage->Pass(2s);
    Shoot("shots/event_roulette_turning");
    hand.Tap("RouletteBingoView/EarnRewardDialog/OKButton", 20);  // all of it was watched
    hand.WaitUntilGone("EarnRewardDialog");
    // One turn costs 10 medals.
    hand.Expect("4,990", "HaveRouletteItemCount");

    hand.Tap("RouletteStartButton");  // and is called away while it turns
    stage->Pass(1s);
    stage->Run(MenuTransitionController::Instance().Transition("Home"));
    Enter("THE1000001", "Menu_TreasureHunter");
    hand.Tap("RouletteBingoButton");
    // The turn that was left halfway has been paid for as well, so 4,990 became 4,980.
    hand.Expect("4,980", "HaveRouletteItemCount");
    // Which cell comes up is not known, so this turns until the next sheet appears. 200 turns cost
    // 2,000 medals at most, so the 4,980 cannot run out first.
    for (int turn = 0; turn < 200 && TextOf("SheetName") == "シート1"; ++turn) {
        hand.Tap("RouletteStartButton");
        hand.Tap("RouletteSkipButton");
        hand.Tap("RouletteBingoView/EarnRewardDialog/OKButton");
        hand.WaitUntilGone("EarnRewardDialog");
        stage->Pass(0.3s);
    }
    hand.Expect("シート2", "SheetName");
    hand.Expect("あと8マス", "RemainCellCount");
    Shoot("shots/event_roulette_next");

    // On another device he has spent all: the answer is told, and the screen goes on.
    Change([](service::Player& player) { player.TreHun = {}; });
    hand.Tap("RouletteStartButton");
    Read("アイテムが不足しています");
    hand.Expect("シート2", "SheetName");
    // 10 is the price of a turn, so 9 is the highest count that is too few. The view is closed and
    // opened again to show each count.
    for (const int count : {9, 10}) {
        State().CurrentUser.TreHun = {{"ITM6000001", count}};
        hand.Tap("RouletteBingoView/BackButton");
        hand.Tap("RouletteBingoButton");
        stage->Pass(0.3s);
        EXPECT_EQ(Shows("NotEnough"), count == 9);
    }
    hand.Tap("RouletteBingoView/BackButton");
    hand.WaitFor("QuestButton");
}
