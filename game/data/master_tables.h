#pragma once

#include <map>
#include <memory>
#include <string_view>
#include <typeindex>

namespace Orvane {

// The raw tables that one side works with: the game, a service or the content checker. It doesn't matter where their
// texts come from. Once filled they don't change.
class MasterTables {
public:
    // The name is that of the file, "CHRCatalogue". Faulty rows are left out and logged; text that isn't JSON throws a
    // FormatException, and the name of no table a KeyNotFoundException.
    void Read(std::string_view name, std::string_view text);

    template<class T> void Put(std::shared_ptr<const T> table) { Put(typeid(T), std::move(table)); }
    void Put(std::type_index type, std::shared_ptr<const void> table) { _all[type] = std::move(table); }

    // Throws a KeyNotFoundException if the table isn't there.
    template<class T> const T& Get() const { return *static_cast<const T*>(Get(typeid(T))); }
    template<class T> bool Has() const { return _all.contains(typeid(T)); }

private:
    const void* Get(const std::type_info& type) const;

    std::map<std::type_index, std::shared_ptr<const void>> _all;
};

}
