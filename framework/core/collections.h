#pragma once

#include <string>
#include <utility>

#include "engine/core/exception.h"
#include "engine/core/text.h"
#include "framework/names.h"

namespace Brindle {

// The first element, taken out of the list.
template<class List> typename List::value_type PopFront(List& list)
{
    if (list.empty()) throw InvalidOperationException("The list is empty.");
    auto first = std::move(list.front());
    list.erase(list.begin());
    return first;
}

template<class List> void RotateLeft(List& list) { list.push_back(PopFront(list)); }

template<class List> void RotateRight(List& list)
{
    if (list.empty()) throw InvalidOperationException("The list is empty.");
    auto last = std::move(list.back());
    list.pop_back();
    list.insert(list.begin(), std::move(last));
}

// What a table holds under a key, or none.
template<class Table>
const typename Table::mapped_type* GetValue(const Table& table, const typename Table::key_type& key)
{
    const auto found = table.find(key);
    return found == table.end() ? nullptr : &found->second;
}

template<class Table> std::string GetString(const Table& table, const typename Table::key_type& key)
{
    const auto* value = GetValue(table, key);
    return value ? FormatNumber(*value) : "";
}

}
