#include "game/data/master_tables.h"

#include "engine/core/exception.h"
#include "game/data/tables/table.h"

namespace Orvane {

void MasterTables::Read(std::string_view name, std::string_view text)
{
    Put(name, Models::ReadTable(Models::FindTable(name), text));
}

void MasterTables::Put(std::string_view name, std::shared_ptr<const Host::RecordObject> table)
{
    _tables[*Models::FindTable(name).Type().info] = std::move(table);
}

const Host::RecordObject& MasterTables::Get(const std::type_info& type) const
{
    const auto found = _tables.find(type);
    if (found == _tables.end()) throw KeyNotFoundException(TypeName(type) + " was not loaded");
    return *found->second;
}

}
