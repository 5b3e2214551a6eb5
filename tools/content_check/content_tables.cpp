/*
 * Reads the tables whose files are in the folder and offers their rows as named cells, so that
 * checks needn't know the types behind them. The constructor does all the reading: Read fills the
 * typed data, keeps it alive in Table and builds TableRows that point into it. Problems from
 * reading, unknown columns and repeated ids go into the same list of faults that Report extends
 * later. Sets of values are only built when Values is asked for them.
 */
#include "tools/content_check/content_tables.h"

#include <algorithm>

#include "engine/core/exception.h"
#include "engine/core/files.h"
#include "engine/core/json.h"
#include "engine/core/text.h"

namespace Orvane {

namespace {

// Rows of these tables share their ids.
constexpr std::string_view Grouped[] = {"BNT", "GAT", "QRD", "RLT"};

// "QSTCatalogue" is kept under "QST". The code is the key of _tables, so two tables must not begin
// with the same three letters unless one is excepted here.
std::string_view CodeOf(std::string_view table) { return table == "HomeStage" ? table : table.substr(0, 3); }

}

TableRow::TableRow(const std::string& file, const FieldTable& columns, void* data, std::size_t place)
    : _file(&file), _columns(&columns), _data(data)
{
    // Find comes first because Text throws on a missing column. The place counts from 0, so the
    // first row without an ID is called "row 1".
    if (Find("ID")) _name = Text("ID");
    if (_name.empty()) _name = "row " + std::to_string(place + 1);
}

const Field& TableRow::Column(std::string_view name) const
{
    if (const auto* column = Find(name)) return *column;
    throw KeyNotFoundException(File() + " has no column " + std::string(name));
}

std::vector<const Field*> TableRow::Family(std::string_view columns) const
{
    // Without a star the column must exist, or Column throws; with one, the result may be empty.
    if (!columns.ends_with('*')) return {&Column(columns)};
    std::vector<const Field*> family;
    for (const auto& column : Columns()) {
        if (column.name.starts_with(columns.substr(0, columns.size() - 1))) family.push_back(&column);
    }
    return family;
}

std::string TableRow::Text(const Field& column) const
{
    const Type& type = column.type();
    if (type.kind == Kind::String) return *static_cast<const std::string*>(column.In(_data));
    const auto number = Number(column.name);
    const auto* names = type.kind == Kind::Enum ? type.names() : nullptr;
    const auto* member = names ? names->Find(static_cast<std::int32_t>(number)) : nullptr;
    // A number that no member of the enumeration has is given as digits, like that of a plain
    // number column.
    return member ? std::string(member->name) : std::to_string(number);
}

std::string TableRow::Text(std::string_view column) const { return Text(Column(column)); }

std::vector<std::string> TableRow::List(std::string_view column) const
{
    const auto text = Text(column);
    return text.empty() ? std::vector<std::string>() : Split(text, ",");
}

std::int64_t TableRow::Number(std::string_view name) const
{
    const Field& column = Column(name);
    const void* value = column.In(_data);
    // Goes by size alone: 8 and 4 bytes are read as whole numbers, the rest as a bool giving 0 or
    // 1. Ask only for numbers, enumerations and bools; Text deals with strings before it gets
    // here.
    switch (column.type().size) {
        case sizeof(std::int64_t):
            return *static_cast<const std::int64_t*>(value);
        case sizeof(std::int32_t):
            return *static_cast<const std::int32_t*>(value);
        default:
            return *static_cast<const bool*>(value);
    }
}

ContentTables::ContentTables(std::string folder) : _folder(std::move(folder))
{
    for (const auto& info : Models::AllTables()) {
        const std::string file = "tables/" + std::string(info.Name) + ".asset.json";
        if (!HasFile(file)) continue;
        // Entries of a std::map stay where they are as it grows. The rows rely on that, since they
        // keep a pointer to table.file.
        auto& table = _tables[std::string(CodeOf(info.Name))];
        table.file = file;
        try {
            Read(info, table);
        } catch (const Exception& error) {
            // One damaged file costs only its own table; the loop goes on with the next.
            _faults.push_back({file, "", "", error.Message()});
        }
    }
}

void ContentTables::Read(const Models::TableInfo& info, Table& table)
{
    void* rows = nullptr;
    const Type* list = nullptr;
    table.data = info.Make(&rows, &list);
    const auto json = Json::Parse(ReadFile(_folder + "/" + table.file), info.Name);
    std::vector<JsonProblem> problems;
    ReadJson(json, info.Name, info.Type(), table.data.get(), &problems);

    const auto& row = list->element();
    // Comes after ReadJson, because each TableRow points at an element and takes its name from the
    // ID in it. The list must be filled and must not grow any more.
    for (std::size_t i = 0; i < list->count(rows); ++i) {
        table.rows.emplace_back(table.file, row.fields(), list->at(rows, i), i);
    }
    for (const auto& problem : problems) {
        // A path like "Rows.StageID" gives "StageID". Without a dot find_last_of returns npos,
        // which plus 1 is 0, and the whole path remains.
        const auto column = problem.path.substr(problem.path.find_last_of('.') + 1);
        _faults.push_back(
            {table.file, problem.item < 0 ? "" : table.rows[problem.item].Name(), column, problem.message});
    }
    for (const auto& [name, value] : json.Members()) {
        if (value.IsList()) FindUnknownColumns(table, value.Items());
    }
    if (std::ranges::find(Grouped, CodeOf(info.Name)) == std::end(Grouped)) FindTwins(table);
}

// A misspelt column reads as one that was left out, so nobody else would notice.
void ContentTables::FindUnknownColumns(const Table& table, const Json::List& rows)
{
    // Rows of the JSON and of the table are matched by index below, so both must be equally many.
    if (table.rows.size() != rows.size()) {
        return _faults.push_back({table.file, "", "", "the list of the rows has another name"});
    }
    for (std::size_t i = 0; i < rows.size(); ++i) {
        for (const auto& [column, value] : rows[i].Members()) {
            if (!table.rows[i].Find(column)) Report(table.rows[i], column, "there is no such column");
        }
    }
}

void ContentTables::FindTwins(const Table& table)
{
    std::set<std::string> seen;
    for (const auto& row : table.rows) {
        // Reports each repetition after the first, so an ID that appears three times gives two
        // faults.
        if (!seen.insert(row.Name()).second) Report(row, "ID", "is there twice");
    }
}

const std::vector<TableRow>& ContentTables::Rows(std::string_view table) const
{
    // Lets a missing table be returned by reference as an empty one, so loops over it simply do
    // nothing.
    static const std::vector<TableRow> none;
    const auto found = _tables.find(table);
    return found == _tables.end() ? none : found->second.rows;
}

std::vector<const TableRow*> ContentTables::AllRows() const
{
    std::vector<const TableRow*> all;
    for (const auto& [code, table] : _tables) {
        for (const auto& row : table.rows) all.push_back(&row);
    }
    return all;
}

const std::set<std::string>& ContentTables::Values(std::string_view place)
{
    // try_emplace adds an empty set on the first request only; later ones get the finished set
    // without going through the rows again.
    const auto [values, isNew] = _values.try_emplace(std::string(place));
    if (isNew) {
        const auto dot = place.find('.');
        // "QST.StageID" splits into the table QST and the column StageID. For plain "QST" dot is
        // npos, and the substr below returns it whole.
        const auto column = dot == place.npos ? "ID" : place.substr(dot + 1);
        for (const auto& row : Rows(place.substr(0, dot))) values->second.insert(row.Text(column));
    }
    return values->second;
}

bool ContentTables::HasFile(const std::string& path) const { return FileExists(_folder + "/" + path); }

void ContentTables::Report(const TableRow& row, std::string_view column, std::string message)
{
    _faults.push_back({row.File(), row.Name(), std::string(column), std::move(message)});
}

}
