/*
 * Works out how far a player has come in a trial tower event, from the master rows and the user's
 * quest records. TrialTowerData builds a TrialTower for each row, and that reads its floors once
 * for the status and the quest to play. The results are fixed at construction, so progress made
 * later shows only in a newly built object.
 */
#include "game/events/trialtower/trial_tower.h"

#include <algorithm>

#include "framework/core/exceptions.h"
#include "game/quest/quest_helper.h"
#include "game/state/gv.h"

namespace Orvane {

namespace {

using Floors = std::vector<Models::TrialTowerFloor>;

bool IsCleared(const Models::TrialTowerFloor& floor)
{
    const auto quest = floor.GetQuest();
    return quest && QuestHelper::IsClearQuest(*quest);
}

// A floor without a record counts as not done, while a record with an empty mission list counts as
// done.
bool AreMissionsDone(const Models::TrialTowerFloor& floor)
{
    const auto& records = gv::Instance().CurrentUser.Quest.QuestRecords;
    const auto record = records.find(floor.QuestID);
    return record != records.end() &&
           std::ranges::count(record->second.QuestMissions, MissionState::NotClear, &UserQuestMission::Status) == 0;
}

TowerCompleteStatus StatusOf(const Floors& floors)
{
    if (!std::ranges::all_of(floors, IsCleared)) return TowerCompleteStatus::None;
    return std::ranges::all_of(floors, AreMissionsDone) ? TowerCompleteStatus::AllComplete
                                                        : TowerCompleteStatus::StageAllClear;
}

// Takes a copy because it sorts. Walking upwards, it remembers the last unlocked quest and stops
// at the first one not cleared: with floors 1 and 2 cleared it gives 3 if that is unlocked, else
// 2. The list must not be empty, and the result can be null if the lowest floor has no quest.
Models::QuestPtr QuestToPlay(Floors floors)
{
    std::ranges::stable_sort(floors, {}, &Models::TrialTowerFloor::Floor);
    Models::QuestPtr next = floors.front().GetQuest();
    for (const auto& floor : floors) {
        const auto quest = floor.GetQuest();
        if (!quest || !QuestHelper::IsQuestUnlocked(*quest)) continue;
        next = quest;
        if (!IsCleared(floor)) break;
    }
    return next;
}

}

TrialTower::TrialTower(const Models::TrialTower& row, DateTime now)
    : TowerID(row.ID), TowerNo(row.TowerNo), Name(row.Name)
{
    // An unreadable date becomes the earliest one, which leaves the tower open.
    if (!DateTime::TryParse(row.StartDate, StartDate)) StartDate = DateTime::MinValue;
    IsLock = StartDate > now;
    const auto floors = row.GetFloors();
    // This has to come before QuestToPlay, which takes the front of the list.
    if (floors.empty()) throw InvalidOperationException("the tower " + row.ID + " has no floors");
    CompleteStatus = StatusOf(floors);
    NowChallengingQuest = QuestToPlay(floors);
}

std::string TrialTower::StartDateText() const { return StartDate.ToString("MM/dd HH時"); }

TrialTowerData::TrialTowerData(const Models::TrialTowerEvent& event, DateTime now) : ResourceID(event.ResourceID)
{
    for (const auto& row : event.GetTowers()) Towers.emplace_back(row, now);
    if (Towers.empty()) throw InvalidOperationException("the event " + event.ID + " has no towers");
    ScoreRanking.RewardImage = "event_reward_score_" + ResourceID + ".png";
    DamageRanking.RewardImage = "event_reward_damage_" + ResourceID + ".png";
}

const TrialTower& TrialTowerData::GetLastAttackTower() const
{
    // Only the status is looked at, so the tower found may still be locked; callers check IsLock
    // themselves.
    const auto open = std::ranges::find(Towers, TowerCompleteStatus::None, &TrialTower::CompleteStatus);
    return open == Towers.end() ? Towers.back() : *open;
}

}
