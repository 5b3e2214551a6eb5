#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "game/data/tables/rows.h"

// How a table becomes rows. Each says beside its fields which of them holds the rows:
//
//     static const Table<&CharacterCatalogue::Characters> characters("CHRCatalogue");
namespace Orvane::Models {

struct TableInfo {
    std::string_view Name;
    const engine::Type& (*Type)();
    std::shared_ptr<void> (*Make)(void** rows, const engine::Type** type);
    void (*Arrange)(void* rows);
};

const std::vector<TableInfo>& AllTables();          // by name
const TableInfo* FindTable(std::string_view name);  // none for an unknown name

// A row whose ID ends in '#' stands for one in each year from its StartDate on: the year takes the place of every '#'
// that ends a cell. A row that can't be read is left out and logged; an unknown member of an enumeration becomes the
// column's fallback. Text that isn't JSON throws a FormatException.
std::shared_ptr<const void> ReadTable(const TableInfo& table, std::string_view text);

void AddTable(const TableInfo& table);

template<auto TheRows> class Table {
    template<class T, class List> struct Member {
        using Catalogue = T;
        using Rows = List;
    };
    template<class T, class List> static Member<T, List> Of(List T::*);
    using Catalogue = typename decltype(Of(TheRows))::Catalogue;
    using List = typename decltype(Of(TheRows))::Rows;

public:
    explicit Table(std::string_view name)
    {
        AddTable({name, TypeOf<Catalogue>,
                  [](void** rows, const engine::Type** type) -> std::shared_ptr<void> {
                      const auto made = std::make_shared<Catalogue>();
                      *rows = &((*made).*TheRows);
                      *type = &TypeOf<List>();
                      return made;
                  },
                  [](void* rows) { static_cast<List*>(rows)->Arrange(); }});
    }
};

}
