/*
 * Keeps the player's quest, score, gacha, login and home stage records as plain data. Much of it
 * hangs in maps with string keys, some two levels deep, so a reader looks up the outer key first
 * and has to expect that either may be missing.
 */
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/core/date_time.h"
#include "game/data/user/user_mission.h"

// What the player has done so far, by the ids of quests, gachas and login bonuses.
namespace Orvane {

struct UserQuestMission {
    std::string ID;
    // Already the enum here, so it needs no cast like the one in UserMission.
    MissionState Status = {};
};

struct UserQuestRecord {
    int StartCount = 0;
    int ClearCount = 0;
    // Begins at 0, below a real clear time, so a plain minimum taken with it would stay 0.
    float BestClearTime = 0;
    DateTime FirstSuccededTimeStamp;
    DateTime LatestSuccededTimeStamp;
    std::vector<UserQuestMission> QuestMissions;

    DateTime ParseLatestSuccededTimeStamp() const;
};

struct UserQuest {
    std::string EntryQuestID;
    std::map<std::string, UserQuestRecord> QuestRecords;
};

struct UserHighScore {
    std::map<std::string, std::int64_t> Scores;
};

struct UserScore {
    std::map<std::string, std::int64_t> TotalScores;
    // Two keys lead to a number: the one here, then the one in UserHighScore::Scores.
    std::map<std::string, UserHighScore> HighScores;
};

struct UserGachaDrawCount {
    std::map<std::string, int> Draw1Count;
    std::map<std::string, int> Draw10Count;
    std::map<std::string, int> Draw1FreeCount;
    std::map<std::string, int> Draw10FreeCount;
};

struct UserGacha {
    std::map<std::string, int> LimitPoint;
    UserGachaDrawCount DrawCounts;
};

struct UserLoginBonus {
    std::map<std::string, std::uint32_t> Indexes;
    DateTime LastReceivedDate;
};

struct UserHomeStage {
    std::string SelectedStageID;
    DateTime LastRewardAcquisitionTime;
};

struct UserRouletteBingo {
    std::string ID;
    int DrawCount = 0;
    std::vector<int> OpenedPanelPositions;
    int OpenedBingoLineCount = 0;
    int SheetCount = 0;
};

}
