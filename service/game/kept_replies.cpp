#include "service/game/kept_replies.h"

#include "engine/core/text.h"

namespace service {

namespace {

const std::string tables[] = {"replies", "replies_1", "replies_2"};

// Without a reference to the players: for each that is removed it would have to be looked at.
constexpr const char* schema = R"(
    CREATE TABLE IF NOT EXISTS {0} (
        player TEXT NOT NULL, id TEXT NOT NULL, function TEXT NOT NULL, body TEXT NOT NULL, expires INTEGER NOT NULL,
        PRIMARY KEY (player, id)) WITHOUT ROWID;
)";

constexpr TimeSpan kept{0, 10, 0};            // at least, and three times as long at most
constexpr std::int64_t mostOfOnePlayer = 20;  // whose device asks again for the last few at most

std::int64_t TurnAt(DateTime now) { return now.Ticks() / kept.Ticks(); }
const std::string& TableOf(std::int64_t turn) { return tables[turn % std::size(tables)]; }

}

KeptReplies::KeptReplies(Database& database) : _database(database)
{
    for (const auto& table : tables) _database.Run(Format(schema, table).c_str());
    _database.Run("DROP INDEX IF EXISTS old_replies");  // by which they were once picked out
}

std::optional<KeptReplies::Reply> KeptReplies::Find(const std::string& player, const std::string& id)
{
    auto found = _database.Ask(
        "SELECT function, body FROM replies WHERE player = ?1 AND id = ?2 UNION ALL "
        "SELECT function, body FROM replies_1 WHERE player = ?1 AND id = ?2 UNION ALL "
        "SELECT function, body FROM replies_2 WHERE player = ?1 AND id = ?2",
        {player, id});
    if (!found.Next()) return std::nullopt;
    return Reply{std::string(found.Text(0)), std::string(found.Text(1))};
}

void KeptReplies::Keep(const std::string& player, const std::string& id, const Reply& reply, DateTime now)
{
    const auto& table = TableOf(TurnAt(now));
    _database.Do(Format("DELETE FROM {0} WHERE player = ?1 AND id NOT IN "
                        "(SELECT id FROM {0} WHERE player = ?1 ORDER BY expires DESC LIMIT ?2)",
                        table),
                 {player, mostOfOnePlayer - 1});
    _database.Do(Format("INSERT INTO {0} (player, id, function, body, expires) VALUES (?, ?, ?, ?, ?)", table),
                 {player, id, reply.Function, reply.Body, (now + kept).Ticks()});
}

void KeptReplies::Tidy(DateTime now)
{
    const auto turn = TurnAt(now);
    if (turn == _tidied || _database.Empty(TableOf(turn + 1), "player, id")) return;
    _tidied = turn;
}

}
