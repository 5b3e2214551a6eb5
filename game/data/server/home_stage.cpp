/*
 * Lists the fields of the home stage messages; both responses take the shared rewards through
 * BASE(HomeStageRewards), which itself brings in FromServer.
 */
#include "game/data/server/home_stage.h"

namespace Orvane::Server {

FIELDS(HomeStageRewards, BASE(FromServer), RetentionItemRewards, RetentionCoinReward, DropItemRewards, DropCoinReward,
       Status, Materials, Missions, Mails, Badge, RetentionCoinCount, AnyOverLimitItem)
FIELDS(UpdateHomeStageRequest, StageID, DropItemCount, DropCoinCount)
FIELDS(UpdateHomeStageResponse, BASE(HomeStageRewards), HomeStageInfo)
FIELDS(ReceiveHomeStageRewardRequest, DropItemCount, DropCoinCount)
FIELDS(ReceiveHomeStageRewardResponse, BASE(HomeStageRewards), HomeStage)

}
