/*
 * Keeps the best score of a player in each ranking and tells places from it. Enter writes a better
 * score to the table and then moves it in _standings, so the two have to change together. Look
 * asks _standings for a place, and List reads a page of rows with the party behind each score.
 */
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

Rankings::Rankings(Database& database)
    : _database(database), _standings(database, {schema, "rankings", "player", "score"})
{
}

Server::UpdateRanking Rankings::Look(std::string_view ranking, const std::string& player)
{
    const auto place = _standings.Find(ranking, player);
    if (!place) return {};
    // Above counts those who stand before him, so with nobody above the rank is 1.
    const auto rank = static_cast<int>(place->Above) + 1;
    return {rank, rank, place->Score, place->Score};
}

Server::UpdateRanking Rankings::Enter(std::string_view ranking, const std::string& player, std::int64_t score,
                                      const std::vector<OwnedCharacter>& party, DateTime now)
{
    const auto before = Look(ranking, player);
    // An equal score stops here too, so the time at which it was first reached stays, and with it
    // the place among equals.
    if (score <= before.Score) return before;
    _database.Do(
        "INSERT INTO rankings (name, player, score, reached, party) VALUES (?, ?, ?, ?, ?) "
        "ON CONFLICT (name, player) "
        "DO UPDATE SET score = excluded.score, reached = excluded.reached, party = excluded.party",
        {ranking, player, score, now.Ticks(), ToJson(party)});
    // This needs the old score, so Look has to run before the row is written. Who had no rank yet
    // has no old score to take away.
    _standings.Move(ranking, before.Rank > 0 ? std::optional(before.Score) : std::nullopt, score);
    const auto after = Look(ranking, player);
    return {after.Rank, before.Rank, after.Score, before.Score};
}

std::vector<Server::TowerRankingUserDetail> Rankings::List(std::string_view ranking, int firstRank, int count)
{
    std::vector<Server::TowerRankingUserDetail> list;
    // The page starts at the scores under Below, after the first Skipped of them. With firstRank
    // 11 it lies behind 10 places, and the third row found gets rank 11 + 2 = 13.
    const auto start = _standings.Behind(ranking, firstRank - 1);
    auto found = _database.Glance(
        "SELECT player, score, party FROM rankings WHERE name = ? AND score < ? "
        "ORDER BY score DESC, reached, player LIMIT ? OFFSET ?",
        {ranking, start.Below, std::int64_t{count}, start.Skipped});
    while (found.Next()) {
        const auto rank = firstRank + static_cast<int>(list.size());
        list.push_back(
            {rank, std::string(found.Text(0)), FromJson<std::vector<OwnedCharacter>>(found.Text(2)), found.Int(1)});
    }
    return list;
}

std::string RankingOf(std::string_view eventID, Server::RankingType type)
{
    return std::string(eventID) + "/" + Name(type);
}

}
