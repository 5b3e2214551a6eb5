/*
 * Lists the fields of the tower ranking and roulette messages with FIELDS; what replies share
 * comes in through BASE, so DrawRouletteResponse names two bases.
 */
#include "game/data/server/events.h"

namespace Orvane::Server {

FIELDS(TowerRankingUserDetail, Rank, UserID, Party, Score)
FIELDS(GetTowerRankingRequest, RankingType, ListType)
FIELDS(GetTowerRankingResponse, BASE(FromServer), Ranking)
FIELDS(GetRouletteBingoRequest, RouletteBingoID)
FIELDS(GetRouletteBingoResponse, BASE(FromServer), RouletteBingo)
FIELDS(DrawRouletteRequest, RouletteBingoID)
FIELDS(DrawRouletteResponse, BASE(FromServer), BASE(UserParts), RouletteBingo, PanelRewards, BingoRewards, IsComplete,
       TreHun)

}
