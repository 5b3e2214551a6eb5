#pragma once

#include <cstdint>
#include <initializer_list>
#include <map>
#include <string>
#include <string_view>
#include <variant>

#include "engine/core/bytes.h"

struct sqlite3;
struct sqlite3_stmt;

namespace service {

// What fills a hole of a statement. It refers to the value, so it lives no longer than the call.
using Value = std::variant<std::int64_t, std::string_view, engine::ByteView>;

// The rows that a question finds, one after the other.
class Found {
public:
    explicit Found(sqlite3_stmt* statement) : _statement(statement) {}
    ~Found();
    Found(const Found&) = delete;

    bool Next();
    std::int64_t Int(int column) const;
    std::string_view Text(int column) const;  // valid until the next row

private:
    sqlite3_stmt* _statement;
};

// One file that survives the end of its process at any moment. Values never stand in the text of a statement:
//
//     auto found = database.Ask("SELECT name FROM accounts WHERE id = ?", {id});
//     while (found.Next()) names.emplace_back(found.Text(0));
//
// What fails throws an IOException.
class Database {
public:
    explicit Database(const std::string& path);  // empty: in memory. A damaged file is refused and left as it is
    ~Database();
    Database(const Database&) = delete;

    Found Ask(std::string_view sql, std::initializer_list<Value> values = {});
    int Do(std::string_view sql, std::initializer_list<Value> values = {});  // how many rows it changed
    void Run(const char* script);
    void WriteThrough();  // what was committed so far outlives even a loss of power

private:
    Database() = default;
    sqlite3_stmt* Prepare(std::string_view sql, std::initializer_list<Value> values);

    sqlite3* _database = nullptr;
    std::map<std::string, sqlite3_stmt*, std::less<>> _statements;
};

// Everything until Commit happens as a whole or not at all.
class Transaction {
public:
    explicit Transaction(Database& database);
    ~Transaction();
    void Commit();

private:
    Database& _database;
    bool _isOpen = true;
};

}
