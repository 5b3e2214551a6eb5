/*
 * Checks the places that Standings tells against a plain sort of the same scores. Each random
 * entry goes to Standings through Move, into the marks table and into a map. Every player in the
 * map is then looked up, and his place must equal his index in the sorted list.
 */
#include "service/store/standings.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>

#include "engine/core/random.h"
#include "tests/service/store.h"
#include "tests/support/temporary_folder.h"

using service::Standings;

TEST(Standings, TellTheSamePlacesAsIfAllWereCounted)
{
    const TemporaryFolder folder;
    service::Database database(DatabaseIn(folder.path));
    const Standings::Source source{R"(
        CREATE TABLE IF NOT EXISTS marks (name TEXT NOT NULL, who TEXT NOT NULL, mark INTEGER NOT NULL,
                                          reached INTEGER NOT NULL, PRIMARY KEY (name, who)) WITHOUT ROWID;
    )",
                                   "marks", "who", "mark"};

    struct Row {
        std::int64_t Score, Reached;
        std::string Player;
        bool operator<(const Row& other) const
        {
            // The higher score comes first, then the earlier time, then the name. No two players
            // tie, so each has one place of his own.
            return std::tuple(-Score, Reached, Player) < std::tuple(-other.Score, other.Reached, other.Player);
        }
    };
    std::map<std::string, Row> rows;
    engine::RandomSource random(1);
    const auto enter = [&](Standings& standings, int count) {
        for (int i = 0; i < count; ++i) {
            const auto player = "P" + std::to_string(random.Range(0, 150));
            // Zeros and the narrow ranges give many equal scores, the powers of two very distant
            // ones. The index must stay below 4.
            const std::int64_t scores[] = {0, random.Range(0, 300), random.Range(1'000, 1'100),
                                           1LL << random.Range(0, 62)};
            // Three entries in a row share a time (i = 0, 1, 2 all give 0), so that equal scores
            // also have to be told apart by name.
            const Row row{scores[random.Range(0, 4)], i / 3, player};
            const auto known = rows.find(player);
            // The old score comes from the map, which therefore changes only at the end of the
            // loop. A newcomer has none.
            standings.Move("all", known == rows.end() ? std::nullopt : std::optional(known->second.Score), row.Score);
            database.Do(
                "INSERT INTO marks VALUES ('all', ?1, ?2, ?3) ON CONFLICT (name, who) "
                "DO UPDATE SET mark = excluded.mark, reached = excluded.reached",
                {row.Player, row.Score, row.Reached});
            rows[player] = row;
        }
    };
    const auto check = [&](Standings& standings) {
        std::vector<Row> sorted;
        for (const auto& row : rows) sorted.push_back(row.second);
        std::ranges::sort(sorted, std::less<>());
        for (std::size_t above = 0; above < sorted.size(); ++above) {
            const auto place = standings.Find("all", sorted[above].Player);
            ASSERT_TRUE(place);
            EXPECT_EQ(place->Score, sorted[above].Score);
            EXPECT_EQ(place->Above, static_cast<std::int64_t>(above));

            // Reading on from the start must meet the same player. With marks 300, 40 and 20, the
            // second is found with Below 300 and Skipped 0, or with Below 301 and Skipped 1.
            const auto start = standings.Behind("all", place->Above);
            auto found = database.Ask(
                "SELECT who FROM marks WHERE name = 'all' AND mark < ? ORDER BY mark DESC, reached, who "
                "LIMIT 1 OFFSET ?",
                {start.Below, start.Skipped});
            ASSERT_TRUE(found.Next());
            EXPECT_EQ(found.Text(0), sorted[above].Player);
        }
    };
    {
        Standings standings(database, source);
        EXPECT_FALSE(standings.Find("all", "P1"));
        enter(standings, 400);
        check(standings);
        enter(standings, 400);
        check(standings);
    }
    database.Run("DELETE FROM marks_steps");  // a file from before there were any
    // The first Standings is gone by now, so this one can't lean on anything it held in memory and
    // has to tell the places from the marks that are left.
    Standings standings(database, source);
    check(standings);
}
