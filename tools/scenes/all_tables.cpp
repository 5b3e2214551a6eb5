/*
 * Loads the tables whose names end in "Catalogue", each by its first three letters, and imports
 * them before the unit is passed on.
 */
#include "tools/scenes/all_tables.h"

#include "game/data/master_loader.h"
#include "game/data/tables/table.h"

namespace tools {

using namespace Orvane;

engine::Stream<engine::Unit> LoadAllTables()
{
    std::vector<std::string> codes;
    for (const auto& table : Models::AllTables()) {
        if (table.Name.ends_with("Catalogue")) codes.emplace_back(table.Name.substr(0, 3));
    }
    return MasterHelper::LoadTables(codes).Do([](engine::Unit) { MasterLoader::ImportMaster(); });
}

}
