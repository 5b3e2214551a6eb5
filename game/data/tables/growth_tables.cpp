#include "game/data/tables/growth_tables.h"

namespace Orvane::Models {

FIELDS(GrowthCatalogue, BASE(Host::RecordObject), Groups)
FIELDS(GrowthCatalogue::MasterData, ID, GroupID, LV, EXP, Cost, HP, ATK, DEF)

FIELDS(GrowthItemGroupCatalogue, BASE(Host::RecordObject), Groups)
FIELDS(GrowthItemGroupCatalogue::MasterData, ID, Cost, Index, Materials)
FIELDS(GrowthItemGroupCatalogue::Material, MaterialID, MaterialValue)

FIELDS(GrowthPlayerGroupCatalogue, BASE(Host::RecordObject), GrowthPlayerGroups)
FIELDS(GrowthPlayerGroup, Level, Experience)

}
