/*
 * Keeps each raw table under its C++ type, whether it was read here from text or put in
 * ready-made. Read finds the type by the name of the table, and Get finds the table by that type.
 */
#include "game/data/master_tables.h"

#include "engine/core/exception.h"
#include "game/data/tables/table.h"

namespace Orvane {

void MasterTables::Read(std::string_view name, std::string_view text)
{
    const auto* table = Models::FindTable(name);
    if (!table) throw KeyNotFoundException("there is no table " + std::string(name));
    // The text is read before anything is stored, so a text that throws leaves an earlier table of
    // this type as it was; a good one replaces it.
    Put(*table->Type().info, Models::ReadTable(*table, text));
}

const void* MasterTables::Get(const std::type_info& type) const
{
    const auto found = _all.find(type);
    if (found == _all.end()) throw KeyNotFoundException(TypeName(type) + " was not loaded");
    return found->second.get();
}

}
