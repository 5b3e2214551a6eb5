#pragma once

#include "engine/net/value.h"
#include "engine/rx/stream.h"
#include "framework/names.h"

namespace Orvane {

using PropertyTable = engine::net::Table;

inline std::string TextUnder(const char* key, const PropertyTable& table)
{
    const auto* text = engine::net::Find<std::string>(table, key);
    return text ? *text : "";
}

// The values under a key, one for each table that holds one. What is of another kind counts as absent: the tables come
// from other players' devices.
template<class T> Stream<T> ValuesUnder(const char* key, const Stream<PropertyTable>& tables)
{
    return tables.Lift<T>([key](auto& self, const PropertyTable& table) {
        if (const auto* value = engine::net::Find<T>(table, key)) self.Emit(*value);
    });
}

// The same for a choice, which travels as a number.
template<class E> Stream<E> ChoicesUnder(const char* key, E highest, const Stream<PropertyTable>& tables)
{
    return ValuesUnder<std::int32_t>(key, tables)
        .Filter([highest](std::int32_t value) { return value >= 0 && value <= static_cast<std::int32_t>(highest); })
        .Map([](std::int32_t value) { return static_cast<E>(value); });
}

}
