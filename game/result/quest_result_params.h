#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "game/data/event_results.h"
#include "game/data/models/quest.h"

namespace Orvane {

// Somebody who took part in a run.
struct ResultPlayerParam {
    bool Mine = false;
    int Index = 1;  // his number in the room
    std::string BackendID;
    std::string Name;
    std::vector<OwnedCharacter> Characters;  // the leader first
};

struct ResultPlayerLevel {
    std::int64_t Experience = 0;
    int Level = 0;
};

// What a run leaves for the screens behind it: how it went, and what the server made of it. Of the event parts there is
// that of the quest's kind.
struct QuestResultParams {
    std::vector<ResultPlayerParam> Participants;  // the player himself is one of them
    Models::QuestPtr Quest;
    bool IsClear = false;
    int ClearTime = 0;  // seconds; when it was lost: -1 all fell, -2 no time was left, -3 the player gave up
    bool IsBossBattle = false;
    ResultPlayerLevel PlayerLevel;  // before it
    Server::FinishResponse Respond;
    bool IsTutorial = false;
    int NormalCoin = 0;
    int RedCoin = 0;
    int ChallengeMax = 0;
    int ChallegneCount = 0;
    std::optional<TreasureHunterResultData> TreasureHunterResult;
    std::optional<Server::BossEventResult> BossResult;
    std::optional<TowerResultData> TowerResult;
    std::vector<UserQuestMission> BeforeUserQuestMissions;
    std::vector<UserQuestMission> AfterUserQuestMissions;
};

}
