/*
 * Describes the rows of character levels, skill step costs and player levels, and copies a
 * character's curve into GrowthData. Two catalogues call their rows Groups, so the second table
 * object is named steps.
 */
#include "game/data/tables/growth_tables.h"

#include "game/data/tables/table.h"

namespace Orvane::Models {

FIELDS(GrowthCatalogue, BASE(Host::RecordObject), Groups)
static const Table<&GrowthCatalogue::Groups> groups("GRWCatalogue");
FIELDS(GrowthCatalogue::MasterData, ID, GroupID, LV, EXP, Cost, HP, ATK, DEF)

FIELDS(GrowthItemGroupCatalogue, BASE(Host::RecordObject), Groups)
static const Table<&GrowthItemGroupCatalogue::Groups> steps("GIGCatalogue");
FIELDS(GrowthItemGroupCatalogue::MasterData, ID, Cost, Index, Materials)
FIELDS(GrowthItemGroupCatalogue::Material, MaterialID, MaterialValue)

FIELDS(GrowthPlayerGroupCatalogue, BASE(Host::RecordObject), GrowthPlayerGroups)
static const Table<&GrowthPlayerGroupCatalogue::GrowthPlayerGroups> growthPlayerGroups("GPGCatalogue");
FIELDS(GrowthPlayerGroup, Level, Experience)

std::vector<GrowthData> GrowthCatalogue::GetLevels(std::string_view ID) const
{
    std::vector<GrowthData> levels;
    // The order follows GrowthData, where Cost comes last, and not the row, where it precedes HP.
    // All six are int, so a swap would compile and mix up the values. The levels stay in the order
    // GetGroup yields.
    for (const auto& row : GetGroup(ID)) levels.push_back({row.LV, row.EXP, row.HP, row.ATK, row.DEF, row.Cost});
    return levels;
}

}
