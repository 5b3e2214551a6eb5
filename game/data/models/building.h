#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/core/exception.h"
#include "engine/core/text.h"
#include "game/data/tables/rows.h"

// How models are made from rows. A row that names what isn't there throws; it is left out and logged, and all others
// are there.
namespace Orvane::Models {

void LogLeftOut(std::string_view table, std::string_view id);  // inside a catch: what was thrown is the reason
void LogFault(std::string_view table, std::string_view id, std::string_view what);

template<class List, class Make> auto MakeEach(std::string_view table, const List& rows, Make make)
{
    std::vector<std::decay_t<decltype(make(*rows.begin()))>> made;
    for (const auto& row : rows) {
        try {
            made.push_back(make(row));
        } catch (const Exception&) {
            LogLeftOut(table, row.ID);
        }
    }
    return made;
}

// Same, for models that are shared.
template<class Model, class List, class Fill>
std::vector<std::shared_ptr<const Model>> ShareEach(std::string_view table, const List& rows, Fill fill)
{
    return MakeEach(table, rows, [&](const auto& row) -> std::shared_ptr<const Model> {
        const auto model = std::make_shared<Model>();
        model->ID = row.ID;
        if constexpr (requires { model->MasterName; }) model->MasterName = row.ID;
        fill(row, *model);
        return model;
    });
}

[[noreturn]] void FailMissing(std::string_view id);

// What a row refers to.
template<class T> const T& Need(const T* found, std::string_view id)
{
    if (!found) FailMissing(id);
    return *found;
}
template<class T> std::shared_ptr<T> Need(std::shared_ptr<T> found, std::string_view id)
{
    if (!found) FailMissing(id);
    return found;
}

std::vector<std::string> Ids(std::string_view column);  // what stands between the commas, without empty pieces
std::string Picture(std::string_view name);             // with its extension; empty for none
int WithinColumns(int index, std::size_t count);        // how many groups of columns count; throws if it can't be

}
