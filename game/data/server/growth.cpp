/*
 * Lists the fields of the party and growth messages; BASE names the nearest base alone, so
 * ReleasePanelResponse reaches FromServer by way of StrengthenResponse and EvolveResponse.
 */
#include "game/data/server/growth.h"

namespace Orvane::Server {

FIELDS(EditRequest, NewSettings)
FIELDS(EditResponse, BASE(FromServer), Missions)
FIELDS(ConsumeItem, ItemID, Count)
FIELDS(EvolveRequest, CharacterID)
FIELDS(EvolveResponse, BASE(FromServer), Status, Characters, Materials)
FIELDS(StrengthenRequest, CharacterID, ConsumeItems)
FIELDS(StrengthenResponse, BASE(EvolveResponse), Missions, Badge)
FIELDS(StrengthenForSkillRequest, CharacterID, StrengthenSkillType)
FIELDS(StrengthenForSkillResponse, BASE(EvolveResponse), Missions)
FIELDS(ReleasePanelRequest, CharacterID, ReleasePanelIDs)
FIELDS(ReleasePanelResponse, BASE(StrengthenResponse), Mails, Orb)

}
