#pragma once

#include <array>
#include <cstddef>
#include <string>

#include "engine/core/fields.h"

// A short list that a table spreads over its columns: ItemTypeA, ItemIDA, ItemTypeB, ItemIDB, and so on.
//
//     struct Cost { int ItemID = 0; int Count = 0; };
//     struct Row { std::string ID; Columns<Cost, 3, ByLetter> Costs; };
//     FIELDS(Cost, ItemID, Count)
//     FIELDS(Row, ID, Costs)          // ID, ItemIDA, CountA, ItemIDB, CountB, ItemIDC, CountC
namespace engine {

std::string ByLetter(std::size_t index);  // A to Z, then AA, AB
std::string ByNumber(std::size_t index);  // from 1

// The fields of each element, named with its suffix.
std::vector<Field> ColumnFields(const FieldTable& element, std::size_t size, std::size_t count,
                                std::string (*suffix)(std::size_t));

template<class Element, std::size_t Count, std::string (*Suffix)(std::size_t)>
struct Columns : std::array<Element, Count> {
    using LendsItsFields = void;

    friend const FieldTable& FieldsOf(Tag<Columns>)
    {
        static const FieldTable table(typeid(Columns),
                                      ColumnFields(FieldsOf(Tag<Element>{}), sizeof(Element), Count, Suffix));
        return table;
    }
};

}
