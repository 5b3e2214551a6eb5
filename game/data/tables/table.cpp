/*
 * Keeps the register of tables and turns the JSON text of one into arranged rows. Table objects
 * add themselves while the program starts; AllTables sorts a copy once, and FindTable searches
 * that. ReadTable fills a new catalogue, drops the faulty rows, writes out the yearly ones and
 * arranges the result last. The helpers know no concrete row type: they go through engine::Type
 * and find columns by name.
 */
#include "game/data/tables/table.h"

#include <algorithm>

#include "engine/core/date_time.h"
#include "engine/core/exception.h"
#include "engine/core/json.h"
#include "engine/core/log.h"

namespace Orvane::Models {

namespace {

std::vector<TableInfo>& Known()
{
    // Built at first use, because Table objects in other source files may register before this
    // file's own statics exist.
    static std::vector<TableInfo> all;
    return all;
}

// The column that a problem's path ends in: ".Quests[3].Cost" names Cost.
std::string_view ColumnOf(std::string_view path) { return path.substr(path.find_last_of('.') + 1); }

// Places count from 0 but the log from 1: place 3 without an ID gives "row 4".
std::string NameOf(const engine::Type& row, const void* value, int place)
{
    const auto* id = row.fields().Find("ID");
    const auto* text = id ? static_cast<const std::string*>(id->In(value)) : nullptr;
    return text && !text->empty() ? *text : "row " + std::to_string(place + 1);
}

// Logs what is wrong and tells which rows can't be used, in their order.
std::vector<std::size_t> FaultyRows(std::string_view table, const std::vector<JsonProblem>& problems,
                                    const engine::Type& list, void* rows)
{
    const auto& row = list.element();
    std::vector<std::size_t> faulty;
    for (const auto& problem : problems) {
        if (problem.item < 0) throw FormatException(std::string(table) + problem.path + ": " + problem.message);
        const auto place = static_cast<std::size_t>(problem.item);
        const auto column = ColumnOf(problem.path);
        const auto* field = row.fields().Find(column);
        const bool hasFallback = field && field->type().kind == Kind::Enum;
        LogWarning(std::string(table) + ", " + NameOf(row, list.at(rows, place), problem.item) + ", " +
                   std::string(column) + ": " + problem.message + (hasFallback ? "" : "; the row is left out"));
        // A row can have several problems. Comparing with the last entry lists it once, as long as
        // the problems come in row order; ReadTable's binary search needs that order too.
        if (!hasFallback && (faulty.empty() || faulty.back() != place)) faulty.push_back(place);
    }
    return faulty;
}

// ---- What comes back every year

constexpr int lastYear = 2099;  // as of all that always runs

std::string& Cell(const engine::Type& row, std::string_view column, void* data)
{
    return *static_cast<std::string*>(row.fields().Find(column)->In(data));
}

// Its dates go there, and the year completes its name and those of what belongs to the same season.
void MoveTo(int year, const engine::Type& row, void* data)
{
    // Taken before the loop overwrites StartDate. A season from 2021-12-20 to 2022-01-05 that
    // moves to 2023 shifts both dates by 2 years, so it still ends in January of the year after.
    const int years = year - DateTime::Parse(Cell(row, "StartDate", data)).Year();
    for (const auto& column : row.fields().All()) {
        if (column.type().kind != Kind::String) continue;
        auto& text = *static_cast<std::string*>(column.In(data));
        if (DateTime date; column.name.ends_with("Date") && DateTime::TryParse(text, date)) {
            text = date.AddMonths(12 * years).ToString("yyyy-MM-dd HH:mm:ss");
        } else if (text.ends_with('#')) {
            text.replace(text.size() - 1, 1, std::to_string(year));
        }
    }
}

void RepeatEveryYear(const engine::Type& list, void* rows)
{
    const auto& row = list.element();
    if (!row.fields().Find("ID") || !row.fields().Find("StartDate")) return;
    // The count is fixed first, so the copies added at the end aren't gone through themselves.
    for (std::size_t i = 0, written = list.count(rows); i < written; ++i) {
        DateTime start;
        const bool comesBack = Cell(row, "ID", list.at(rows, i)).ends_with('#');
        if (!comesBack || !DateTime::TryParse(Cell(row, "StartDate", list.at(rows, i)), start)) continue;
        for (int year = start.Year() + 1; year <= lastYear; ++year) {
            void* next = list.add(rows);
            row.copy(next, list.at(rows, i));
            MoveTo(year, row, next);
        }
        // The original comes last, as the copies need its '#'. One that starts in 2097 yields rows
        // for 2098 and 2099, then becomes that of 2097.
        MoveTo(start.Year(), row, list.at(rows, i));
    }
}

}

void AddTable(const TableInfo& table) { Known().push_back(table); }

const std::vector<TableInfo>& AllTables()
{
    // Sorted at the first call, so a table added later wouldn't appear. The list doesn't change
    // afterwards, which keeps the pointers from FindTable valid.
    static const auto sorted = [] {
        auto all = Known();
        std::sort(all.begin(), all.end(), [](const auto& a, const auto& b) { return a.Name < b.Name; });
        return all;
    }();
    return sorted;
}

const TableInfo* FindTable(std::string_view name)
{
    for (const auto& table : AllTables()) {
        if (table.Name == name) return &table;
    }
    return nullptr;
}

std::shared_ptr<const void> ReadTable(const TableInfo& table, std::string_view text)
{
    void* rows = nullptr;
    const engine::Type* list = nullptr;
    const auto read = table.Make(&rows, &list);
    std::vector<JsonProblem> problems;
    ReadJson(text, table.Name, table.Type(), read.get(), &problems);

    if (const auto faulty = FaultyRows(table.Name, problems, *list, rows); !faulty.empty()) {
        void* good = nullptr;
        const auto other = table.Make(&good, &list);
        for (std::size_t i = 0; i < list->count(rows); ++i) {
            if (!std::binary_search(faulty.begin(), faulty.end(), i)) {
                list->element().copy(list->add(good), list->at(rows, i));
            }
        }
        // The catalogue in read owns the list behind rows, so the good rows have to go back into
        // it.
        list->copy(rows, good);
    }
    RepeatEveryYear(*list, rows);
    table.Arrange(rows);
    return read;
}

}
