#include <sqlite3.h>

#include <map>

#include "service/store/storage.h"

namespace service {

namespace {

[[noreturn]] void Fail(sqlite3* database, std::string_view what)
{
    throw engine::IOException(std::string(what) + ": " + sqlite3_errmsg(database));
}

struct Bind {
    sqlite3_stmt* statement;
    int hole;

    int operator()(std::int64_t number) const { return sqlite3_bind_int64(statement, hole, number); }
    int operator()(std::string_view text) const
    {
        return sqlite3_bind_text64(statement, hole, text.empty() ? "" : text.data(), text.size(), SQLITE_TRANSIENT,
                                   SQLITE_UTF8);
    }
    int operator()(engine::ByteView bytes) const
    {
        return sqlite3_bind_blob64(statement, hole, bytes.data(), bytes.size(), SQLITE_TRANSIENT);
    }
};

class FileRows : public Rows {
public:
    explicit FileRows(sqlite3_stmt* statement) : _statement(statement) {}
    ~FileRows() override { sqlite3_reset(_statement); }

    bool Next() override
    {
        const int result = sqlite3_step(_statement);
        if (result != SQLITE_ROW && result != SQLITE_DONE) Fail(sqlite3_db_handle(_statement), sqlite3_sql(_statement));
        return result == SQLITE_ROW;
    }
    std::int64_t Int(int column) const override { return sqlite3_column_int64(_statement, column); }
    std::string_view Text(int column) const override
    {
        const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(_statement, column));
        return {text ? text : "", static_cast<std::size_t>(sqlite3_column_bytes(_statement, column))};
    }

private:
    sqlite3_stmt* _statement;
};

class File : public Storage {
public:
    explicit File(const std::string& path) : File()  // which closes it whatever fails below
    {
        const char* name = path.empty() ? ":memory:" : path.c_str();
        try {
            if (sqlite3_open_v2(name, &_database, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, nullptr) != SQLITE_OK) {
                Fail(_database, "open");
            }
            sqlite3_busy_timeout(_database, 2000);  // somebody may be looking into it with a tool
            // With a log that is written ahead, what was committed outlives the process without waiting for the disk.
            // Waiting (FULL) would make a call of half a millisecond one of four, and that in the middle of a frame.
            Run("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA foreign_keys = ON;");
            const auto check = Ask("PRAGMA quick_check(1)", {});
            if (check->Next() && check->Text(0) != "ok") throw engine::IOException("it is damaged");
        } catch (const engine::IOException& error) {
            throw engine::IOException(
                "The players' data can't be used. \"" + path + "\": " + error.Message() +
                "\nIt is left as it is. Please put back a copy, or begin anew in another folder.");
        }
    }
    ~File() override
    {
        for (const auto& [sql, statement] : _statements) sqlite3_finalize(statement);
        sqlite3_close(_database);
    }

    std::unique_ptr<Rows> Ask(std::string_view sql, Values values) override
    {
        return std::make_unique<FileRows>(Prepare(sql, values));
    }
    int Do(std::string_view sql, Values values) override
    {
        FileRows(Prepare(sql, values)).Next();
        return sqlite3_changes(_database);
    }
    void Run(const char* script) override
    {
        if (sqlite3_exec(_database, script, nullptr, nullptr, nullptr) != SQLITE_OK) Fail(_database, "database");
    }
    void WriteThrough() override { Run("PRAGMA wal_checkpoint"); }

private:
    File() = default;

    sqlite3_stmt* Prepare(std::string_view sql, Values values)
    {
        auto found = _statements.find(sql);
        if (found == _statements.end()) {
            sqlite3_stmt* made = nullptr;
            if (sqlite3_prepare_v3(_database, sql.data(), static_cast<int>(sql.size()), SQLITE_PREPARE_PERSISTENT,
                                   &made, nullptr) != SQLITE_OK) {
                Fail(_database, sql);
            }
            found = _statements.emplace(sql, made).first;
        }
        int hole = 0;
        for (const auto& value : values) {
            if (std::visit(Bind{found->second, ++hole}, value) != SQLITE_OK) Fail(_database, sql);
        }
        return found->second;
    }

    sqlite3* _database = nullptr;
    std::map<std::string, sqlite3_stmt*, std::less<>> _statements;
};

}

std::unique_ptr<Storage> OpenFile(const std::string& path) { return std::make_unique<File>(path); }

}
