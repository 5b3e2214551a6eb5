/*
 * Checks how tower progress follows from the player's quest records, and how entering an event
 * chooses the current one. The fixture fills the shared state from the master tables for a fixed
 * time; tests then write records with Clear, and Data enters the tower event and builds the towers
 * anew. A changed record is therefore seen by the next call of Data, with nothing to refresh in
 * between. The last test works on the shared state directly and follows the bonus of the event's
 * characters.
 */
#include "game/events/trialtower/trial_tower.h"

#include <gtest/gtest.h>

#include "game/characters/event_bonus.h"
#include "game/events/current_event.h"
#include "game/quest/quest_helper.h"
#include "game/title/game_data_load.h"
#include "tests/support/game_stage.h"

using namespace Orvane;

namespace {

struct Towers : testing::Test {
    GameStage stage;
    gv& state = gv::Instance();
    const DateTime now{2024, 5, 2, 12, 0, 0};

    Towers()
    {
        QuestHelper::SaveQuest(*MasterLoader::GetMaster<Models::QuestCatalogue>("QSTCatalogue"));
        GameData::FindEvents(*MasterLoader::GetMaster<Models::EventCatalogue>("EVNCatalogue"), now);
        state.CurrentUser.Status.LV = 99;
    }
    // Replaces the whole record with one clear at the fixture's now and the single mission M1. A
    // test that needs another time has to set it afterwards.
    void Clear(const char* quest, MissionState missions)
    {
        state.CurrentUser.Quest.QuestRecords[quest] = {
            .ClearCount = 1, .LatestSuccededTimeStamp = now, .QuestMissions = {{"M1", missions}}};
    }
    TrialTowerData Data() { return {*EnterEvent(Models::GameEventType::TrialTower).GetTrialTowerEvent(), now}; }
};

}

TEST_F(Towers, AreClimbedFloorByFloorAndThenDoneInFull)
{
    using enum TowerCompleteStatus;
    EXPECT_EQ(Data().Towers[0].CompleteStatus, None);
    EXPECT_EQ(Data().GetLastAttackTower().NowChallengingQuest->ID, "QST6004101");
    Clear("QST6004101", MissionState::Cleared);
    EXPECT_EQ(Data().GetLastAttackTower().NowChallengingQuest->ID, "QST6004102");
    // Floor two is cleared with its mission still open. All three floors are then done, which is
    // enough for StageAllClear and for moving on to tower 2, but not for AllComplete.
    Clear("QST6004102", MissionState::NotClear);
    Clear("QST6004103", MissionState::Claimed);
    EXPECT_EQ(Data().Towers[0].CompleteStatus, StageAllClear);
    EXPECT_EQ(Data().GetLastAttackTower().TowerNo, 2);
    Clear("QST6004102", MissionState::Claimed);
    EXPECT_EQ(Data().Towers[0].CompleteStatus, AllComplete);
}

TEST_F(Towers, BeginAnewWithEachSeason)
{
    for (const char* quest : {"QST6004101", "QST6004102", "QST6004103"}) Clear(quest, MissionState::Claimed);
    // The three clears date from May 2024, before the season found for June 2040, so the climb
    // starts at the first floor again.
    GameData::FindEvents(*MasterLoader::GetMaster<Models::EventCatalogue>("EVNCatalogue"), DateTime(2040, 6, 1));
    EXPECT_EQ(Data().GetLastAttackTower().NowChallengingQuest->ID, "QST6004101");
    Clear("QST6004101", MissionState::Claimed);
    // Clear has just written the 2024 time once more. Floor one counts only with a time in the new
    // season, while the old record of floor two still does not.
    state.CurrentUser.Quest.QuestRecords["QST6004101"].LatestSuccededTimeStamp = DateTime(2040, 6, 1);
    EXPECT_EQ(Data().GetLastAttackTower().NowChallengingQuest->ID, "QST6004102");
}

TEST_F(Towers, OpenWithTheirDate)
{
    auto row = EnterEvent(Models::GameEventType::TrialTower).GetTrialTowerEvent()->GetTowers()[0];
    // The row is a copy, so the master data keeps its date. This start lies 16 hours after now,
    // hence the lock.
    row.StartDate = "2024-05-03 04:00:00";
    const TrialTower later(row, now);
    EXPECT_TRUE(later.IsLock);
    EXPECT_EQ(later.StartDateText(), "05/03 04時");
    // A date that cannot be read leaves the tower open.
    row.StartDate = "soon";
    EXPECT_FALSE(TrialTower(row, now).IsLock);
}

// Each menu makes its own event the current one. Of several of a kind the chosen one stays.
TEST_F(Towers, AreEnteredAsTheCurrentEvent)
{
    EXPECT_EQ(state.CurrentEvent->EventType, Models::GameEventType::BossBattle);
    auto second = std::make_shared<Models::GameEvent>(*state.CurrentTrialTowerEvent());
    second->ID = "second";
    state.CurrentEvents.push_back(second);
    // With two tower events running and neither of them current, the one listed earlier is
    // entered.
    EXPECT_NE(EnterEvent(Models::GameEventType::TrialTower).ID, "second");
    state.CurrentEvent = second;
    EXPECT_EQ(EnterEvent(Models::GameEventType::TrialTower).ID, "second");
    EXPECT_EQ(state.CurrentTrialTowerEvent(), state.CurrentEvent);

    // Who runs for it sees whose company pays, until it is over.
    state.SelectedQuest = state.GetQuestByID("QST6004101", now);
    const auto& helper = second->EventBonusCharacterList.at(0);
    EXPECT_GT(EventBonus::PercentNow(helper.ID), 0);
    EXPECT_EQ(EventBonus::PercentNow(helper.ID), helper.EventBonusRate);
    state.SelectedQuest = state.GetQuestByID("QST1001001", now);
    EXPECT_FALSE(EventBonus::IsShownNow());
    EXPECT_EQ(EventBonus::PercentNow(helper.ID), 0);
    // Who plans his party at home has chosen no quest.
    EXPECT_EQ(EventBonus::PercentNow(helper.ID, BonusEvent::Current), helper.EventBonusRate);
    state.SelectedQuest = state.GetQuestByID("QST6004101", now);
    // An end one second before now is enough to stop the bonus, although a tower quest is selected
    // again.
    second->AchievableEndDate = now.AddSeconds(-1);
    EXPECT_EQ(EventBonus::PercentNow(helper.ID), 0);
}
