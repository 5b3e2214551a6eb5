/*
 * Holds what a run needs from the choice of an assist to its result. GetAssistResponse offers
 * characters with their owners, and RunRequest carries one of each. At the end a finish request
 * brings QuestData, and the reply a QuestResult. Boss, tower and treasure hunt put their own data
 * beside QuestData, and their replies derive from FinishResponse to add their own result.
 */
#pragma once

#include <cstdint>
#include <map>

#include "game/data/server/user_parts.h"

// What begins a run, and what is told of it when it has ended.
namespace Orvane {

namespace Models {

struct AssistData {
    OwnedCharacter Character;
    std::string UserID;
};

}

namespace Server {

struct GetAssistRequest {
    std::string BossID;
    std::string EventID;
};
struct GetAssistResponse : FromServer {
    std::vector<Models::AssistData> FollowUserAssistInfo;
    std::vector<Models::AssistData> NonFollowUserAssistInfo;
};

// AssistCharacter and AssistUserID match the two fields of an AssistData.
struct RunRequest {
    std::string QuestID;
    int InviteFollowCount = 0;
    int TeamMemberCount = 0;
    OwnedCharacter AssistCharacter;
    std::string AssistUserID;
};
struct RunResponse : FromServer {
    Parts<UserMission> Missions;
};

struct EnemyDrop {
    std::string EnemyID;
    AnyItem DropItem;
};

// RunBonuses has a meaning for each position and must keep its seven places. The round brackets
// make seven zeros, where braces would make a single element of value 7.
struct QuestData {
    // It counts what is left, not what was used: a run won in 100 seconds leaves 200 and gives
    // 20000. A 0 doesn't mean lost.
    int ClearTime = -1;  // hundredths of a second left of the 300 seconds; -1 when the run was lost
    // Coins, red coins, 0, small, medium and large treasures, challenges.
    std::vector<int> RunBonuses = std::vector<int>(7);
    std::vector<EnemyDrop> EnemyDrops;
    bool IsNoDamage = false;
    int TeamMemberCount = 0;  // the others who came through
    int FriendsCount = 0;
    std::string EventID;
    std::vector<std::string> BossID;
    int ResidualTeamHP = 0;
    int MaxTeamHP = 0;
    int GimmickConflictCount = 0;
    int OutEnemyCount = 0;
    int MaxDamage = 0;
    int BreakShieldCount = 0;
    std::vector<std::string> TeamMemberUserIDs;
    std::vector<int> RushHitCounts;
};

// UserParts is a base here but FromServer is not, so in a FinishResponse the parts lie within
// QuestResult, one level deeper than in replies that derive from UserParts themselves.
struct QuestResult : UserParts {
    Part<UserQuest> Quest;
    Part<UserScore> Score;
    Parts<UserPass> Passes;  // what was scored may count towards them
    std::vector<AnyItem> AdditionalRewards;
    std::vector<AnyItem> NormalRewards;
    std::vector<AnyItem> MultiBonusRewards;
    int RedCoinReward = 0;
    int YellowCoinReward = 0;
    std::vector<AnyItem> QuestMissionRewards;
    bool IsConsumedToken = false;
};

struct FinishRequest {
    Server::QuestData QuestData;
};
struct FinishResponse : FromServer {
    Server::QuestResult QuestResult;
};

struct BossEventScoreData {
    int BossRushCount = 0;
    // A key has one count; reading an absent key with [] would add it with 0.
    std::map<std::string, int> OutEnemyCounts;
    int SuccessLiftCount = 0;
    std::int64_t Score = 0;
};
struct BossEventResult {
    std::int64_t BaseScore = 0;
    std::int64_t ClearTimeScore = 0;
    std::vector<AnyItem> HighScoreReward;
    std::vector<AnyItem> TotalScoreReward;
};
struct FinishBossRequest {
    Server::QuestData QuestData;
    Server::BossEventScoreData BossEventScoreData;
};
// As it derives from FinishResponse, code for the common result can take this reply too.
struct FinishBossResponse : FinishResponse {
    Server::BossEventResult BossEventResult;
};

struct TowerEventData {
    std::map<std::string, int> OutEnemyCounts;
    int RushDamage = 0;
    int BestRushDamage = 0;
};
struct TowerEventScore {
    std::int64_t TotalScore = 0;
    std::int64_t AddScore = 0;
    std::int64_t BaseScore = 0;
    std::int64_t ClearTimeBonus = 0;
    std::int64_t EventBonus = 0;
    std::int64_t MultiBonus = 0;
};
// One shape serves both of the tower's rankings, and the member of TowerEventResult that holds it
// tells which is meant.
struct UpdateRanking {
    int Rank = 0;
    int BeforeRank = 0;
    std::int64_t Score = 0;
    std::int64_t BeforeScore = 0;
};
struct TowerEventResult {
    TowerEventScore Score;
    UpdateRanking TotalScoreRanking;
    UpdateRanking BestRushDamageRanking;
};
struct FinishTowerRequest {
    Server::QuestData QuestData;
    Server::TowerEventData TowerEventData;
};
struct FinishTowerResponse : FinishResponse {
    Server::TowerEventResult TowerEventResult;
};

struct TreasureHunterData {
    std::vector<int> DropTreHunItemCounts;
};
struct TreasureHunterResult {
    Parts<UserTreasureHunter> TreHun;
    int TotalMedalCount = 0;
    std::vector<int> BaseMedalCounts;
    int ClearTimeBonus = 0;  // percent, as the two below
    int EventBonus = 0;
    int MultiBonus = 0;
    int Rank = 0;
};
struct FinishTreHunRequest {
    Server::QuestData QuestData;
    Server::TreasureHunterData TreasureHunterData;
};
struct FinishTreHunResponse : FinishResponse {
    Server::TreasureHunterResult TreasureHunterResult;
};

}

}
