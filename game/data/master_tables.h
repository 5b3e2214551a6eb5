#pragma once

#include <map>
#include <memory>
#include <string_view>
#include <typeindex>

#include "framework/app/record_object.h"

namespace Orvane {

// The raw tables that one side works with: the game, a service or the content checker. It doesn't matter where their
// texts come from. Once filled they don't change.
class MasterTables {
public:
    // The name is that of the file, "CHRCatalogue". Faulty rows are left out and logged.
    void Read(std::string_view name, std::string_view text);
    void Put(std::string_view name, std::shared_ptr<const Host::RecordObject> table);

    // Throws a KeyNotFoundException if the table was not read.
    template<class T> const T& Get() const { return static_cast<const T&>(Get(typeid(T))); }
    template<class T> bool Has() const { return _tables.contains(typeid(T)); }

private:
    const Host::RecordObject& Get(const std::type_info& type) const;

    std::map<std::type_index, std::shared_ptr<const Host::RecordObject>> _tables;
};

}
