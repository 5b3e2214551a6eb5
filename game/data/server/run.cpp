/*
 * Lists the fields of a run's messages: the choice of an assist, the start, and the four ways to
 * finish. The special finish replies name FinishResponse as their base and so have the FromServer
 * fields and QuestResult without listing them. QuestResult names UserParts alone, as it lies
 * inside a reply and is none itself.
 */
#include "game/data/server/run.h"

namespace Orvane::Models {

// The line stands in Models because AssistData is declared there and is named without its
// namespace.
FIELDS(AssistData, Character, UserID)

}

namespace Orvane::Server {

// Keep these lists in step with run.h: a member missing from its list is not given to FIELDS.
FIELDS(GetAssistRequest, BossID, EventID)
FIELDS(GetAssistResponse, BASE(FromServer), FollowUserAssistInfo, NonFollowUserAssistInfo)
FIELDS(RunRequest, QuestID, InviteFollowCount, TeamMemberCount, AssistCharacter, AssistUserID)
FIELDS(RunResponse, BASE(FromServer), Missions)
FIELDS(EnemyDrop, EnemyID, DropItem)
FIELDS(QuestData, ClearTime, RunBonuses, EnemyDrops, IsNoDamage, TeamMemberCount, FriendsCount, EventID, BossID,
       ResidualTeamHP, MaxTeamHP, GimmickConflictCount, OutEnemyCount, MaxDamage, BreakShieldCount, TeamMemberUserIDs,
       RushHitCounts)
FIELDS(QuestResult, BASE(UserParts), Quest, Score, Passes, AdditionalRewards, NormalRewards, MultiBonusRewards,
       RedCoinReward, YellowCoinReward, QuestMissionRewards, IsConsumedToken)
FIELDS(FinishRequest, QuestData)
FIELDS(FinishResponse, BASE(FromServer), QuestResult)
FIELDS(BossEventScoreData, BossRushCount, OutEnemyCounts, SuccessLiftCount, Score)
FIELDS(BossEventResult, BaseScore, ClearTimeScore, HighScoreReward, TotalScoreReward)
FIELDS(FinishBossRequest, QuestData, BossEventScoreData)
FIELDS(FinishBossResponse, BASE(FinishResponse), BossEventResult)
FIELDS(TowerEventData, OutEnemyCounts, RushDamage, BestRushDamage)
FIELDS(TowerEventScore, TotalScore, AddScore, BaseScore, ClearTimeBonus, EventBonus, MultiBonus)
FIELDS(UpdateRanking, Rank, BeforeRank, Score, BeforeScore)
FIELDS(TowerEventResult, Score, TotalScoreRanking, BestRushDamageRanking)
FIELDS(FinishTowerRequest, QuestData, TowerEventData)
FIELDS(FinishTowerResponse, BASE(FinishResponse), TowerEventResult)
FIELDS(TreasureHunterData, DropTreHunItemCounts)
FIELDS(TreasureHunterResult, TreHun, TotalMedalCount, BaseMedalCounts, ClearTimeBonus, EventBonus, MultiBonus, Rank)
FIELDS(FinishTreHunRequest, QuestData, TreasureHunterData)
FIELDS(FinishTreHunResponse, BASE(FinishResponse), TreasureHunterResult)

}
