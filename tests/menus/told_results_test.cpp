/*
 * Puts made-up results of runs into the game's state, loads the result scene and records its
 * pages. Run builds what the cases have in common, a test changes what it is about, and Read calls
 * Arrive to open the scene before a Walker leafs through it. Changes to the run or the user must
 * come before that. The last test stops after Arrive and measures the names instead.
 */
#include "engine/core/json.h"
#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "game/data/models/quest.h"
#include "game/quest/quest_helper.h"
#include "game/result/quest_result_params.h"
#include "tests/ingame/on_the_road.h"
#include "tests/menus/walker.h"

using namespace Orvane;

namespace {

// Reads page after page of what a run has brought.
class ToldResults : public OnTheRoad {
protected:
    static std::shared_ptr<QuestResultParams> Run(const char* quest, const char* reply)
    {
        auto run = std::make_shared<QuestResultParams>();
        run->Quest = State().GetQuestByID(quest);
        run->IsClear = true;
        run->ClearTime = 179;
        run->PlayerLevel.Experience = 49;
        run->Respond.QuestResult = engine::FromJson<Server::QuestResult>(reply);
        // Set after the reply has been parsed, since that assignment replaces the whole
        // QuestResult.
        run->Respond.QuestResult.Status = State().CurrentUser.Status;
        run->Respond.QuestResult.Status->EXP = 130;  // the third level, exactly
        return run;
    }
    static ResultPlayerParam Runner(const char* id, const char* name, std::vector<OwnedCharacter> heroes)
    {
        // A null id stands for the player himself: Mine becomes true and the current user's ID is
        // taken.
        return {.Mine = !id, .BackendID = id ? id : State().CurrentUser.UserID(), .Name = name, .Characters = heroes};
    }
    void Arrive(const std::shared_ptr<QuestResultParams>& run)
    {
        // A test that names nobody gets the player alone, and Read then leaves out the steps with
        // the other runners.
        if (run->Participants.empty()) run->Participants = {Runner(nullptr, "ソラ", State().CurrentUser.Characters)};
        // Result and quest are put in place before the scene is loaded, so that it finds them when
        // it starts.
        State().QuestResultParam = run;
        QuestHelper::SelectQuest(run->Quest);
        engine::LoadSceneFile("Result");
        stage->hand.WaitFor("ResultMenu/NextButton");
    }
    void Read(const std::string& name, const std::shared_ptr<QuestResultParams>& run)
    {
        Arrive(run);
        Walker walker(stage->hand, "menus/result_" + name);
        walker.Look("the run is over");
        if (run->Participants.size() > 1) {
            // The order counts, as a later button may lie on what an earlier one has opened. A
            // button that can't be tapped is recorded as such and the next one is tried.
            for (const char* button : {"FollowButton", "ResultPlayerInformation/FollowButton", "MessageBox/OK",
                                       "ResultPlayerInformation/CloseButton"}) {
                walker.Tap(button);
            }
        }
        // At most twelve rounds, so a page that doesn't end can't hold the test for ever. Message
        // and tips are closed first because they may lie over the next button.
        for (int page = 0; page < 12 && Shows("ResultMenu"); ++page) {
            if (Shows("MessageBox")) walker.Tap("MessageBox/OK");
            if (Shows("Tips")) walker.Tap("Tips/CloseButton");
            // Closing one of them may already have led away from the results, so this is asked
            // again.
            if (!Shows("ResultMenu")) break;
            // Tap gives false while the button is out of reach or off. Then two seconds pass, what
            // has changed is recorded, and the next round tries again.
            if (walker.Tap("ResultMenu/NextButton")) continue;
            stage->Pass(2s);  // he has to see it all
            walker.Look("wait");
        }
    }
};

}

TEST_F(ToldResults, AreReadAsBeforeAfterAQuest)
{
    const auto run = Run("QST1001003", R"({
        "AdditionalRewards": [{"$type": "FreeOrbItem", "Value": 20}],
        "QuestMissionRewards": [{"$type": "GItem", "Value": 1000},
                                {"$type": "MaterialItem", "MaterialID": "ITM2000001", "Value": 2}],
        "NormalRewards": [{"$type": "MaterialItem", "MaterialID": "ITM2000001", "Value": 3},
                          {"$type": "CharacterItem", "CharacterID": "CHR1072001", "Value": 1}],
        "MultiBonusRewards": [{"$type": "GItem", "Value": 300}],
        "YellowCoinReward": 1234, "RedCoinReward": 35, "IsConsumedToken": true})");
    run->NormalCoin = 1200;
    run->RedCoin = 7;
    run->ChallengeMax = 10;
    run->ChallegneCount = 3;
    const auto& missions = run->Quest->QuestMissions;
    // The first mission was claimed before the run and the second only after it, so exactly one is
    // new.
    run->BeforeUserQuestMissions = {{missions.at(0).ID, MissionState::Claimed}};
    run->AfterUserQuestMissions = {{missions.at(0).ID, MissionState::Claimed},
                                   {missions.at(1).ID, MissionState::Claimed}};
    const auto& own = State().CurrentUser.Characters;
    // With more than one participant Read also goes through the follow buttons. The user needs at
    // least three characters here.
    run->Participants = {Runner(nullptr, "ソラ", own), Runner("AWK3DEGZDPCF", "そらまめ", {own[1], own[0]}),
                         Runner("B54ERF5DHQD3", "はるお", {own[2]})};
    Read("quest", run);
}

TEST_F(ToldResults, AreReadAsBeforeAfterADefeat)
{
    const auto run = Run("QST1001003", "{}");
    // Run has prepared a victory in 179, so a defeat has to take back both the flag and the time.
    run->IsClear = false;
    run->ClearTime = -1;
    run->IsBossBattle = true;
    Read("defeat", run);
}

TEST_F(ToldResults, AreReadAsBeforeAfterAnEventsBoss)
{
    const auto run = Run("QST6001002", R"({"YellowCoinReward": 10})");
    run->BossResult = engine::FromJson<Server::BossEventResult>(R"({
        "BaseScore": 20000, "ClearTimeScore": 500,
        "HighScoreReward": [{"$type": "FreeOrbItem", "Value": 30}],
        "TotalScoreReward": [{"$type": "GItem", "Value": 500}]})");
    // The stored score must be there before Read loads the scene.
    State().CurrentUser.Score.HighScores["EVN1000001"].Scores["QST6001002"] = 41000;
    Read("boss", run);
}

TEST_F(ToldResults, AreReadAsBeforeAfterATreasureHunt)
{
    const auto run =
        Run("QST6003001", R"({"NormalRewards": [{"$type": "GItem", "Value": 500}], "IsConsumedToken": true})");
    // The result is empty until now and has to exist before its fields are filled.
    run->TreasureHunterResult.emplace();
    run->TreasureHunterResult->StageItemCounts = {12, 3, 1};
    // The counts 12 + 9 + 10 make 31. Bonuses of 50, 30 and 20, taken as percent, add as much
    // again, which gives the total of 62.
    run->TreasureHunterResult->Result = engine::FromJson<Server::TreasureHunterResult>(R"({
        "TotalMedalCount": 62, "BaseMedalCounts": [12, 9, 10], "ClearTimeBonus": 50, "EventBonus": 30,
        "MultiBonus": 20, "Rank": 2})");
    Read("treasures", run);
}

TEST_F(ToldResults, AreReadAsBeforeAfterATower)
{
    const auto run = Run("QST6004101", R"({"IsConsumedToken": true})");
    auto& tower = run->TowerResult.emplace();
    tower.RushDamage = 901;
    // The parts 1000 + 400 + 200 + 100 make the 1700 of AddScore. One rank rises from 14 to 12,
    // while the other stays at 3 although the damage of 901 beats the former 900 by one, so both
    // kinds of line are read.
    tower.Result = engine::FromJson<Server::TowerEventResult>(R"({
        "Score": {"TotalScore": 5600, "AddScore": 1700, "BaseScore": 1000, "ClearTimeBonus": 400, "EventBonus": 200,
                  "MultiBonus": 100},
        "TotalScoreRanking": {"Rank": 12, "BeforeRank": 14},
        "BestRushDamageRanking": {"Rank": 3, "BeforeRank": 3, "Score": 901, "BeforeScore": 900}})");
    Read("tower", run);
}

TEST_F(ToldResults, GiveTheLongestNamesTheirLine)
{
    const std::string longest = "ももたろうのおともだちのきじとさると犬と雲の上の人";
    const auto& heroes = State().CurrentUser.Characters;
    // Makes one, two and four runners, so the names are measured with different room for each.
    for (const int others : {0, 1, 3}) {
        const auto run = Run("QST5001001", R"({"IsConsumedToken": true})");  // alone he stands beside the boss
        run->Participants = {Runner(nullptr, longest.c_str(), heroes)};
        for (int i = 0; i < others; ++i) run->Participants.push_back(Runner("AWK3DEGZDPCF", longest.c_str(), heroes));
        Arrive(run);
        stage->Pass(1s);
        for (const auto& name : stage->World().FindByName("PlayerInfos")->GetAllInChildren<engine::Label>(false)) {
            if (name->Self().Name() != "Name") continue;  // what the boss says
            const auto room = name->Get<engine::Rectangle>()->ScreenArea();
            // The left edge may not lie before 24 nor the right one behind 750 - 23 = 727. The
            // next two checks hold the text itself to the width of its rectangle and to a height
            // of 50.
            EXPECT_TRUE(room.x >= 24 && room.XMax() <= 750 - 23) << others << ": " << room.x << " to " << room.XMax();
            EXPECT_LE(name->TextSize().x, name->Get<engine::Rectangle>()->Width());
            EXPECT_LE(name->TextSize().y, 50);
        }
    }
}
