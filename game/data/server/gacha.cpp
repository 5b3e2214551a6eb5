/*
 * Lists the fields of the draw and gacha messages; the other draw functions use aliases of the
 * Draw1 types and so need no lines of their own.
 */
#include "game/data/server/gacha.h"

namespace Orvane::Server {

FIELDS(DrawRequest, GachaID, UniqueID)
FIELDS(DrawResult, Status, Orb, Draw, Duplicate, Characters, Gacha, Missions, Mails, Tickets, Materials, Badge)
FIELDS(Draw1Request, DrawRequest)
FIELDS(Draw1Response, BASE(FromServer), DrawResult)
FIELDS(DrawGachaTicketRequest, GachaID, GachaTicketID, UniqueID)
FIELDS(GetGachaRequest, ID)
FIELDS(GetGachaResponse, BASE(FromServer), Rate, LastDrawRate, RarityRate, LastDrawRarityRate)

}
