#pragma once

#include <map>
#include <memory>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/core/fields.h"
#include "framework/app/record_object.h"

// The game's data as it was written: one table for each kind of thing, read from text. Nothing here depends on where
// the text comes from, so the game, the services and the content checker read the same way.
namespace Orvane {

struct MasterTable {
    std::string_view Name;  // "CHRCatalogue"
    const engine::Type& (*Type)();
    std::shared_ptr<const Host::RecordObject> (*Read)(std::string_view name, std::string_view text);
};
const std::vector<MasterTable>& AllMasterTables();
const MasterTable* FindMasterTable(std::string_view name);

// The tables that one side works with. Once filled they don't change.
class MasterTables {
public:
    // A row that can't be read is left out and logged; an unknown member of an enumeration becomes the column's
    // fallback. Text that isn't JSON throws a FormatException, the name of no table a KeyNotFoundException.
    void Read(std::string_view name, std::string_view text);
    void Put(std::shared_ptr<const Host::RecordObject> table, const std::type_info& type);

    template<class T> const T& Get() const { return static_cast<const T&>(Get(typeid(T))); }
    template<class T> bool Has() const { return _tables.contains(typeid(T)); }

private:
    const Host::RecordObject& Get(const std::type_info& type) const;  // throws a KeyNotFoundException

    std::map<std::type_index, std::shared_ptr<const Host::RecordObject>> _tables;
};

}
