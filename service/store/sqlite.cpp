#include <sqlite3.h>

#include <filesystem>
#include <fstream>
#include <map>

#include "engine/core/files.h"
#include "service/store/storage.h"

namespace service {

namespace {

[[noreturn]] void Fail(sqlite3* database, std::string_view what)
{
    const auto message = std::string(what) + ": " + sqlite3_errmsg(database);
    if (sqlite3_errcode(database) == SQLITE_BUSY) throw AbsentException(message);
    throw engine::IOException(message);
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

// The whole of a small file is checked at each start, as that takes no time.
constexpr std::uintmax_t smallSize = 32 << 20;

std::uintmax_t SizeOf(const std::string& path)
{
    std::error_code unknown;
    return std::filesystem::file_size(path, unknown);
}

// A file that was closed says that it has no log. Any other one was left by a process that was killed, or copied while
// it was in use.
bool WasClosed(const std::string& path)
{
    char head[20] = {};
    std::ifstream(path, std::ios::binary).read(head, sizeof head);
    return head[18] == 1;
}

// Beside a file that has none, a log is that of a former one in its place, and would be taken for its own.
void ForgetLog(const std::string& path)
{
    for (const char* end : {"-wal", "-shm"}) engine::RemoveFile(path + end);
}

const char* Advice(const std::string& path)
{
    constexpr std::uint64_t enoughRoom = 1 << 20;
    if (engine::FreeSpace(std::filesystem::path(path).parent_path()) < enoughRoom) {
        return "Its disk is full. Please make room there, and start again.";
    }
    return "Please put a copy in its place, or begin anew in another folder.";
}

class File : public Storage {
public:
    File()  // in memory
    {
        Open(":memory:");
        Begin();
    }
    explicit File(const std::string& path)
    {
        try {
            if (SizeOf(path) == 0) throw engine::IOException("it is empty, and its players are gone");
            const bool wasClosed = WasClosed(path);
            if (wasClosed) ForgetLog(path);
            Open(path);
            const bool isSound = wasClosed && SizeOf(path) > smallSize;
            if (!isSound && TextOf("PRAGMA quick_check(1)") != "ok") throw engine::IOException("it is damaged");
            Begin();
            if (!wasClosed) WriteThrough();  // what the killed one had acknowledged
        } catch (const engine::IOException& error) {
            throw engine::IOException("The players' data can't be used. \"" + path + "\": " + error.Message() +
                                      "\nIt is left as it is. " + Advice(path));
        }
        // Whoever changes something with a tool meanwhile keeps all waiting, players in rooms too. They ask again.
        sqlite3_busy_timeout(_database.get(), 20);
    }
    ~File() override
    {
        _statements.clear();
        sqlite3_busy_timeout(_database.get(), 0);  // while others use it, it stays as it is
        sqlite3_exec(_database.get(), "PRAGMA journal_mode = DELETE", nullptr, nullptr, nullptr);
    }

    // A file comes into being as a whole, so that an empty one can only be one that has lost its players.
    static void Make(const std::string& path)
    {
        const auto unfinished = path + ".new";
        engine::RemoveFile(unfinished);
        {
            File made{Unopened()};
            made.Open(unfinished);
            made.Begin();
        }
        ForgetLog(path);
        engine::MoveFile(unfinished, path);
    }

    std::unique_ptr<Rows> Ask(std::string_view sql, Values values) override
    {
        return std::make_unique<FileRows>(Prepare(sql, values));
    }
    std::unique_ptr<Rows> Glance(std::string_view sql, Values values) override { return Ask(sql, values); }
    int Do(std::string_view sql, Values values) override
    {
        FileRows(Prepare(sql, values)).Next();
        return sqlite3_changes(_database.get());
    }
    void Run(const char* script) override
    {
        if (sqlite3_exec(_database.get(), script, nullptr, nullptr, nullptr) != SQLITE_OK)
            Fail(_database.get(), "database");
    }
    bool Empty(const std::string& table, const std::string& key) override
    {
        return Do("DELETE FROM " + table + " WHERE (" + key + ") IN (SELECT " + key + " FROM " + table + " LIMIT 20)",
                  {}) > 0;
    }
    void WriteThrough() override { Run("PRAGMA wal_checkpoint"); }

private:
    struct Unopened {};
    explicit File(Unopened) {}

    void Open(const std::string& path)
    {
        sqlite3* database = nullptr;
        const int result =
            sqlite3_open_v2(path.c_str(), &database, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, nullptr);
        _database.reset(database);
        if (result != SQLITE_OK) Fail(database, "open");
        sqlite3_busy_timeout(database, 2000);  // somebody may be looking into it with a tool
        sqlite3_db_config(database, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);  // a damaged one stays as it is
    }

    void Begin()
    {
        // With a log that is written ahead, what was committed outlives the process without waiting for the disk.
        // Waiting (FULL) would make a call of half a millisecond one of four, and that in the middle of a frame.
        Run("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA foreign_keys = ON;");
        sqlite3_db_config(_database.get(), SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 0, nullptr);
    }

    std::string TextOf(std::string_view question)
    {
        const auto answer = Ask(question, {});
        return answer->Next() ? std::string(answer->Text(0)) : "";
    }

    sqlite3_stmt* Prepare(std::string_view sql, Values values)
    {
        auto found = _statements.find(sql);
        if (found == _statements.end()) {
            sqlite3_stmt* made = nullptr;
            if (sqlite3_prepare_v3(_database.get(), sql.data(), static_cast<int>(sql.size()), SQLITE_PREPARE_PERSISTENT,
                                   &made, nullptr) != SQLITE_OK) {
                Fail(_database.get(), sql);
            }
            found = _statements.emplace(sql, Statement(made, &sqlite3_finalize)).first;
        }
        int hole = 0;
        for (const auto& value : values) {
            if (std::visit(Bind{found->second.get(), ++hole}, value) != SQLITE_OK) Fail(_database.get(), sql);
        }
        return found->second.get();
    }

    using Statement = std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)>;
    std::unique_ptr<sqlite3, decltype(&sqlite3_close)> _database{nullptr, &sqlite3_close};
    std::map<std::string, Statement, std::less<>> _statements;
};

}

std::unique_ptr<Storage> OpenFile(const std::string& path)
{
    if (path.empty()) return std::make_unique<File>();
    if (!engine::FileExists(path)) File::Make(path);
    return std::make_unique<File>(path);
}

}
