#pragma once

#include <functional>

#include "service/store/storage.h"

namespace service {

// The rows that a question finds, one after the other.
class Found {
public:
    explicit Found(std::unique_ptr<Rows> rows) : _rows(std::move(rows)) {}

    bool Next() { return _rows->Next(); }
    std::int64_t Int(int column) const { return _rows->Int(column); }
    std::string_view Text(int column) const { return _rows->Text(column); }  // valid until the next row

private:
    std::unique_ptr<Rows> _rows;
};

// One file that survives the end of its process at any moment, or a database that many processes share. Values never
// stand in the text of a statement:
//
//     auto found = database.Ask("SELECT name FROM accounts WHERE id = ?", {id});
//     while (found.Next()) names.emplace_back(found.Text(0));
//
// The text is SQLite's, as far as others understand it too. What fails throws an IOException.
class Database {
public:
    // A file, in memory if empty, or an address. A damaged file is refused and left as it is.
    explicit Database(const std::string& place);

    Found Ask(std::string_view sql, Values values = {}) { return Found(_storage->Ask(sql, values)); }
    // The same for what others change all the time, such as places among many: what they do meanwhile is in nobody's
    // way. Somewhere this transaction's own changes aren't seen yet.
    Found Glance(std::string_view sql, Values values = {}) { return Found(_storage->Glance(sql, values)); }
    int Do(std::string_view sql, Values values = {}) { return _storage->Do(sql, values); }  // how many rows it changed
    void Run(const char* script) { _storage->Run(script); }
    // Removes what a table holds, in such portions that nobody has to wait. False: there is nothing left.
    bool Empty(const std::string& table, const std::string& key) { return _storage->Empty(table, key); }
    void WriteThrough() { _storage->WriteThrough(); }  // what was committed so far outlives even a loss of power

    bool IsShared() const { return _storage->IsShared(); }  // by other processes

    // All of the work happens, or nothing. Where another process got in its way, it begins anew; so it leaves no traces
    // elsewhere that count.
    void AsAWhole(const std::function<void()>& work);

private:
    std::unique_ptr<Storage> _storage;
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
