#pragma once

#include "game/data/models/quest.h"
#include "game/data/tables/tower_tables.h"
#include "game/events/trialtower/trial_tower_ranking.h"
#include "game/ui/loadable_menu.h"

namespace Orvane {

ENUM(TowerCompleteStatus, None = 0, StageAllClear = 1, AllComplete = 2)  // the last one with all missions of its quests

// A tower as it stands for the player.
struct TrialTower {
    TrialTower(const Models::TrialTower& row, DateTime now);

    std::string TowerID;
    int TowerNo = 0;  // from 1
    std::string Name;
    DateTime StartDate;
    bool IsLock = false;
    TowerCompleteStatus CompleteStatus = TowerCompleteStatus::None;
    Models::QuestPtr NowChallengingQuest;  // the first floor that isn't cleared in this season, else the highest

    std::string StartDateText() const;  // "05/01 12時"
};

// All that the tower's screen shows.
struct TrialTowerData {
    TrialTowerData(const Models::TrialTowerEvent& event, DateTime now);

    std::vector<TrialTower> Towers;
    std::string ResourceID;
    TrialTowerRankingData ScoreRanking;
    TrialTowerRankingData DamageRanking;

    const TrialTower& GetLastAttackTower() const;  // the first that isn't cleared yet, else the last
};

struct TrialTowerQuestTransitionData : TransitionData {
    explicit TrialTowerQuestTransitionData(const std::string& towerID) { Data["TowerID"] = towerID; }
};

}
