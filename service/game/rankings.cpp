#include "service/game/rankings.h"

#include "engine/core/json.h"

namespace service {

namespace {

constexpr const char* schema = R"(
    CREATE TABLE IF NOT EXISTS rankings (
        name TEXT NOT NULL, player TEXT NOT NULL REFERENCES players, score INTEGER NOT NULL, reached INTEGER NOT NULL,
        party TEXT NOT NULL, PRIMARY KEY (name, player)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS best ON rankings (name, score DESC, reached, player);
)";

}

Rankings::Rankings(Database& database) : _database(database) { _database.Run(schema); }

Server::UpdateRanking Rankings::Look(std::string_view ranking, const std::string& player)
{
    auto own = _database.Ask("SELECT score, reached FROM rankings WHERE name = ? AND player = ?", {ranking, player});
    if (!own.Next()) return {};
    const auto score = own.Int(0);
    auto better = _database.Ask(
        "SELECT count(*) FROM rankings WHERE name = ?1 AND score >= ?2 AND (-score, reached, player) < (-?2, ?3, ?4)",
        {ranking, score, own.Int(1), player});
    better.Next();
    const auto rank = static_cast<int>(better.Int(0)) + 1;
    return {rank, rank, score, score};
}

Server::UpdateRanking Rankings::Enter(std::string_view ranking, const std::string& player, std::int64_t score,
                                      const std::vector<OwnedCharacter>& party, DateTime now)
{
    const auto before = Look(ranking, player);
    if (score <= before.Score) return before;
    _database.Do(
        "INSERT INTO rankings (name, player, score, reached, party) VALUES (?, ?, ?, ?, ?) "
        "ON CONFLICT (name, player) "
        "DO UPDATE SET score = excluded.score, reached = excluded.reached, party = excluded.party",
        {ranking, player, score, now.Ticks(), ToJson(party)});
    const auto after = Look(ranking, player);
    return {after.Rank, before.Rank, after.Score, before.Score};
}

// The index finds the places; only those that are told are read.
std::vector<Server::TowerRankingUserDetail> Rankings::List(std::string_view ranking, int firstRank, int count)
{
    std::vector<Server::TowerRankingUserDetail> list;
    auto found = _database.Ask(
        "SELECT player, own.score, own.party FROM (SELECT player FROM rankings WHERE name = ?1 "
        "ORDER BY score DESC, reached, player LIMIT ?2 OFFSET ?3) AS places JOIN rankings AS own USING (player) "
        "WHERE own.name = ?1 ORDER BY own.score DESC, own.reached, player",
        {ranking, std::int64_t{count}, std::int64_t{firstRank - 1}});
    while (found.Next()) {
        const auto rank = firstRank + static_cast<int>(list.size());
        list.push_back({rank, std::string(found.Text(0)), FromJson<std::vector<OwnedCharacter>>(found.Text(2)),
                        found.Int(1)});
    }
    return list;
}

std::string RankingOf(std::string_view eventID, Server::RankingType type)
{
    return std::string(eventID) + "/" + Name(type);
}

}
