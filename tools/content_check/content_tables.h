#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/json.h"
#include "framework/names.h"
#include "game/data/tables/table.h"
#include "tools/content_check/content_check.h"

namespace Orvane {

// A row as named cells, whatever their types.
class TableRow {
public:
    TableRow(const std::string& file, const FieldTable& columns, void* data, std::size_t place);

    const std::string& File() const { return *_file; }
    const std::string& Name() const { return _name; }  // its ID; its place in the table where it has none
    const std::vector<Field>& Columns() const { return _columns->All(); }
    const Field* Find(std::string_view column) const { return _columns->Find(column); }
    std::vector<const Field*> Family(std::string_view columns) const;  // "ItemID*": ItemIDA, ItemIDB and so on

    std::string Text(const Field& column) const;  // of an enumeration: the member's name
    std::string Text(std::string_view column) const;
    std::vector<std::string> List(std::string_view column) const;  // what stands between commas
    std::int64_t Number(std::string_view column) const;

private:
    const Field& Column(std::string_view name) const;

    const std::string* _file;
    const FieldTable* _columns;
    void* _data;
    std::string _name;
};

using Models::IsNone;

// All tables of a folder, by the first letters of their names: "QST". Collects what is wrong, first of all with reading
// them.
class ContentTables {
public:
    explicit ContentTables(std::string folder);

    const std::vector<TableRow>& Rows(std::string_view table) const;
    std::vector<const TableRow*> AllRows() const;
    const std::set<std::string>& Values(std::string_view place);  // "QST": its ids; "QST.StageID": of that column
    bool HasFile(const std::string& path) const;

    void Report(const TableRow& row, std::string_view column, std::string message);
    void Report(ContentFault fault) { _faults.push_back(std::move(fault)); }
    const std::string& Folder() const { return _folder; }
    const std::vector<ContentFault>& Faults() const { return _faults; }

private:
    struct Table {
        std::string file;
        std::shared_ptr<void> data;
        std::vector<TableRow> rows;
    };

    void Read(const Models::TableInfo& info, Table& table);
    void FindUnknownColumns(const Table& table, const Json::List& rows);
    void FindTwins(const Table& table);

    std::string _folder;
    std::map<std::string, Table, std::less<>> _tables;
    std::map<std::string, std::set<std::string>, std::less<>> _values;
    std::vector<ContentFault> _faults;
};

}
