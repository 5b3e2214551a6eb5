/*
 * Tells a player's place in a ranking without counting everybody above him. Scores are put into
 * steps that widen with height, and a second table holds how many players stand on each; Find adds
 * the full steps above to an exact count on the player's own. The constructor fills that table if
 * it is empty, and from then on Move has to go with every change of a score, or the counts drift.
 */
#include "service/store/standings.h"

#include <algorithm>
#include <bit>
#include <limits>

#include "engine/core/random.h"
#include "engine/core/text.h"

namespace service {

namespace {

// Processes that share a database would all want to write the same few counts. So each has its own, with a bit of luck,
// and they are added up by who reads them.
constexpr int writers = 8;

// Below 128 each score has its own step.
std::int64_t StepOf(std::int64_t score)
{
    const auto height = static_cast<std::uint64_t>(std::max<std::int64_t>(score, 0));
    // Seven leading bits are kept: 1000 has ten, so the shift is 3 and the step 3 * 64 + 125 =
    // 317, shared by 1000 to 1007. Negative scores count as 0.
    const int shift = std::max(static_cast<int>(std::bit_width(height)) - 7, 0);
    return shift * 64 + static_cast<std::int64_t>(height >> shift);
}

std::int64_t LowestOn(std::int64_t step)
{
    if (step < 128) return step;
    const auto shift = step / 64 - 1;
    // The way back: 317 gives shift 3 and (61 + 64) << 3 = 1000. Beyond 56 the result would
    // overflow, which happens when Find asks for the step after the highest.
    return shift > 56 ? std::numeric_limits<std::int64_t>::max() : (step % 64 + 64) << shift;
}

}

Standings::Standings(Database& database, const Source& source) : _database(database)
{
    const auto write = [&](std::string text) {
        text = engine::Replace(text, "{table}", source.Table);
        return engine::Replace(engine::Replace(text, "{player}", source.Player), "{score}", source.Score);
    };
    _counts = source.Table + "_steps";
    _own = write("SELECT {score}, reached FROM {table} WHERE name = ? AND {player} = ?");
    // With the score negated, one row comparison puts higher scores first, then who reached the
    // same one earlier.
    _aboveOnStep = write(
        "SELECT count(*) FROM {table} WHERE name = ?1 AND {score} >= ?2 AND {score} < ?3 "
        "AND (-{score}, reached, {player}) < (-?2, ?4, ?5)");
    _stepsAbove = write("SELECT coalesce(sum(players), 0) FROM {table}_steps WHERE name = ? AND step > ?");
    _steps = write("SELECT step, sum(players) FROM {table}_steps WHERE name = ? GROUP BY step ORDER BY step DESC");
    // One writer's row may fall below zero: +1 by writer 3 and -1 by writer 5 still add up to 0.
    _add = write(
        "INSERT INTO {table}_steps (name, step, writer, players) VALUES (?, ?, ?, ?) "
        "ON CONFLICT (name, step, writer) DO UPDATE SET players = {table}_steps.players + excluded.players");
    if (database.IsShared()) _writer = engine::SecureRandom(1)[0] % writers;
    _database.Run(source.Schema);
    _database.Run(write("CREATE TABLE IF NOT EXISTS {table}_steps ("
                        "name TEXT NOT NULL, step INTEGER NOT NULL, writer INTEGER NOT NULL, players INTEGER NOT NULL, "
                        "PRIMARY KEY (name, step, writer)) WITHOUT ROWID")
                      .c_str());
    // As a whole, since a half-filled table would look finished to CountAll at the next start.
    _database.AsAWhole([&] { CountAll(write("SELECT name, {score}, count(*) FROM {table} GROUP BY name, {score}")); });
}

// Files from before there were steps.
void Standings::CountAll(const std::string& scores)
{
    if (_database.Ask("SELECT 1 FROM " + _counts + " LIMIT 1").Next()) return;
    auto found = _database.Ask(scores);
    while (found.Next()) Add(std::string(found.Text(0)), StepOf(found.Int(1)), found.Int(2));
}

void Standings::Add(std::string_view ranking, std::int64_t step, std::int64_t count)
{
    _database.Do(_add, {ranking, step, _writer, count});
}

std::optional<Standings::Place> Standings::Find(std::string_view ranking, std::string_view player)
{
    auto own = _database.Ask(_own, {ranking, player});
    if (!own.Next()) return std::nullopt;
    const auto score = own.Int(0);
    const auto step = StepOf(score);
    auto higher = _database.Glance(_stepsAbove, {ranking, step});
    auto onStep = _database.Glance(_aboveOnStep, {ranking, score, LowestOn(step + 1), own.Int(1), player});
    higher.Next();
    onStep.Next();
    return Place{score, higher.Int(0) + onStep.Int(0)};
}

void Standings::Move(std::string_view ranking, std::optional<std::int64_t> from, std::int64_t to)
{
    const auto step = StepOf(to);
    // From 1000 to 1005 a player stays on step 317, and nothing is written.
    if (from && StepOf(*from) == step) return;
    // The lower one first, as everybody does: so no two processes wait for each other.
    if (from && StepOf(*from) < step) Add(ranking, StepOf(*from), -1);
    Add(ranking, step, 1);
    if (from && StepOf(*from) > step) Add(ranking, StepOf(*from), -1);
}

Standings::Start Standings::Behind(std::string_view ranking, std::int64_t above)
{
    Start start{std::numeric_limits<std::int64_t>::max(), above};
    auto steps = _database.Glance(_steps, {ranking});
    // With 10, 20 and 50 players from the top and 35 to skip, two whole steps go and 5 remain; the
    // start is then the lowest score of the second step, itself already passed.
    while (steps.Next() && start.Skipped >= steps.Int(1)) {
        start = {LowestOn(steps.Int(0)), start.Skipped - steps.Int(1)};
    }
    return start;
}

}
