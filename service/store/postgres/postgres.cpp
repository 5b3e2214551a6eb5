#include <endian.h>
#include <libpq-fe.h>

#include <cctype>
#include <map>
#include <optional>
#include <vector>

#include "engine/core/text.h"
#include "service/store/storage.h"

// PostgreSQL, and the distributed databases that understand its clients.
namespace service {

namespace {

using Result = std::unique_ptr<PGresult, decltype(&PQclear)>;

// What it says otherwise than SQLite. None of our texts has these words in another meaning.
constexpr std::pair<const char*, const char*> words[] = {{" IMMEDIATE", " ISOLATION LEVEL SERIALIZABLE"},
                                                         {" WITHOUT ROWID", ""},
                                                         {" INTEGER", " BIGINT"},
                                                         {" BLOB", " BYTEA"}};

constexpr const char* functions = R"(
    CREATE OR REPLACE FUNCTION json_extract(json TEXT, path TEXT) RETURNS TEXT LANGUAGE sql IMMUTABLE AS
        $$ SELECT jsonb_path_query_first(json::jsonb, path::jsonpath) #>> '{}' $$;
)";

std::string Translate(std::string_view sql)
{
    std::string text;
    int hole = 0;
    for (std::size_t i = 0; i < sql.size(); ++i) {
        text += sql[i] == '?' ? '$' : sql[i];
        const bool isNumbered = i + 1 < sql.size() && std::isdigit(static_cast<unsigned char>(sql[i + 1]));
        if (sql[i] == '?' && !isNumbered) text += std::to_string(++hole);
    }
    for (const auto& [theirs, ours] : words) text = engine::Replace(text, theirs, ours);
    return text;
}

// All values go as they lie in memory, numbers in the network's order.
class Holes {
public:
    explicit Holes(Values values) : _numbers(values.size())
    {
        for (const auto& value : values) std::visit([this](const auto& one) { Add(one); }, value);
    }

    std::vector<Oid> Types;
    std::vector<const char*> Data;
    std::vector<int> Sizes;
    std::vector<int> Formats;

private:
    void Add(std::int64_t number)
    {
        auto& kept = _numbers[Data.size()];
        kept = htobe64(static_cast<std::uint64_t>(number));
        Add(20, &kept, sizeof kept);
    }
    void Add(std::string_view text) { Add(25, text.data(), text.size()); }
    void Add(engine::ByteView bytes) { Add(17, bytes.data(), bytes.size()); }
    void Add(Oid type, const void* data, std::size_t size)
    {
        Types.push_back(type);
        Data.push_back(data ? static_cast<const char*>(data) : "");
        Sizes.push_back(static_cast<int>(size));
        Formats.push_back(1);
    }

    std::vector<std::uint64_t> _numbers;
};

class PostgresRows : public Rows {
public:
    explicit PostgresRows(Result result) : _result(std::move(result)) {}

    bool Next() override { return ++_row < PQntuples(_result.get()); }
    std::int64_t Int(int column) const override { return std::strtoll(Text(column).data(), nullptr, 10); }
    std::string_view Text(int column) const override
    {
        return {PQgetvalue(_result.get(), _row, column),
                static_cast<std::size_t>(PQgetlength(_result.get(), _row, column))};
    }

private:
    Result _result;
    int _row = -1;
};

class Connection {
public:
    explicit Connection(const std::string& address) : _connection(Connect(address), &PQfinish) { Begin(); }

    Result Execute(std::string_view sql, Values values)
    {
        const Holes holes(values);
        const auto count = static_cast<int>(values.size());
        auto known = _statements.find(sql);
        if (known == _statements.end()) {
            const auto name = std::to_string(_statements.size());
            Check(Result(PQprepare(_connection.get(), name.c_str(), Translate(sql).c_str(), count, holes.Types.data()),
                         &PQclear));
            known = _statements.emplace(sql, name).first;
        }
        return Check(Result(PQexecPrepared(_connection.get(), known->second.c_str(), count, holes.Data.data(),
                                           holes.Sizes.data(), holes.Formats.data(), 0),
                            &PQclear));
    }
    bool IsInTransaction() const { return PQtransactionStatus(_connection.get()) != PQTRANS_IDLE; }
    void Run(const std::string& script) { Check(Result(PQexec(_connection.get(), script.c_str()), &PQclear)); }

private:
    static PGconn* Connect(const std::string& address)
    {
        const char* names[] = {"connect_timeout", "dbname", nullptr};
        const char* values[] = {"2", address.c_str(), nullptr};  // the address may say otherwise
        return PQconnectdbParams(names, values, true);
    }

    void Begin()
    {
        if (PQstatus(_connection.get()) != CONNECTION_OK) throw AbsentException(PQerrorMessage(_connection.get()));
        PQclear(PQexec(_connection.get(), "SET client_min_messages = warning"));  // a matter of taste alone
    }

    Result Check(Result result)
    {
        const auto status = PQresultStatus(result.get());
        if (status == PGRES_COMMAND_OK || status == PGRES_TUPLES_OK) return result;
        const std::string message = PQerrorMessage(_connection.get());
        if (PQstatus(_connection.get()) != CONNECTION_OK) {
            _statements.clear();
            PQreset(_connection.get());
            Begin();
            throw DisturbedException(message);
        }
        // Two that got in each other's way, or wanted to be the first with the same key.
        const auto* state = PQresultErrorField(result.get(), PG_DIAG_SQLSTATE);
        const std::string_view code = state ? state : "";
        if (code.starts_with("40") || code == "23505") throw DisturbedException(message);
        throw engine::IOException(message);
    }

    std::unique_ptr<PGconn, decltype(&PQfinish)> _connection;
    std::map<std::string, std::string, std::less<>> _statements;  // their names
};

class Postgres : public Storage {
public:
    explicit Postgres(const std::string& address) : _address(address), _calls(address) { Run(functions); }

    std::unique_ptr<Rows> Ask(std::string_view sql, Values values) override
    {
        return std::make_unique<PostgresRows>(_calls.Execute(sql, values));
    }
    std::unique_ptr<Rows> Glance(std::string_view sql, Values values) override
    {
        if (!_glances) _glances.emplace(_address);
        return std::make_unique<PostgresRows>(_glances->Execute(sql, values));
    }
    int Do(std::string_view sql, Values values) override
    {
        if (sql == "ROLLBACK" && !_calls.IsInTransaction())
            return 0;  // a conflict at its end has taken it back already
        return std::atoi(PQcmdTuples(_calls.Execute(sql, values).get()));
    }
    // One process after the other: several may start at once, and want to make the same tables.
    void Run(const char* script) override { _calls.Run("SELECT pg_advisory_xact_lock(1);" + Translate(script)); }
    bool Empty(const std::string& table, const std::string&) override
    {
        // For a moment it keeps everybody else out, so one process does it for all.
        _calls.Run("DO $$ BEGIN PERFORM pg_advisory_xact_lock(2); IF EXISTS (SELECT FROM " + table +
                   ") THEN TRUNCATE " + table + "; END IF; END $$");
        return false;
    }
    // Whatever the database is set to: a commit that waits for the disk takes all former ones along. It only waits if
    // it has written something.
    void WriteThrough() override
    {
        _calls.Run("SET LOCAL synchronous_commit = on; SELECT pg_logical_emit_message(true, 'written', '')");
    }
    bool IsShared() const override { return true; }

private:
    std::string _address;
    Connection _calls;
    std::optional<Connection> _glances;  // never in a transaction
};

const StorageKind postgresql("postgresql", [](const std::string& address) -> std::unique_ptr<Storage> {
    return std::make_unique<Postgres>(address);
});

}

}
