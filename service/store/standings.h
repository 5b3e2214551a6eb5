#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "service/store/database.h"

namespace service {

// Places among any number of scores: the higher one stands first, among equals the one who was there first.
//
// Nobody counts all who stand above a player. Beside the table of the scores lies how many there are on each step, of
// which a doubling of the score has 64; so a place is the sum of some hundred numbers and what is above on its own
// step.
class Standings {
public:
    // The table that holds the scores, with a `name` for each ranking and the time when a score was `reached`.
    struct Source {
        const char* Schema;
        std::string Table;
        std::string Player;  // its columns for who and how much
        std::string Score;
    };
    Standings(Database& database, const Source& source);

    struct Place {
        std::int64_t Score = 0;
        std::int64_t Above = 0;  // how many
    };
    std::optional<Place> Find(std::string_view ranking, std::string_view player);

    // To be told whenever the table changes, in the same transaction.
    void Move(std::string_view ranking, std::optional<std::int64_t> from, std::int64_t to);

    // Where a list begins that leaves out so many: behind the first few of those below a score.
    struct Start {
        std::int64_t Below = 0;
        std::int64_t Skipped = 0;
    };
    Start Behind(std::string_view ranking, std::int64_t above);

private:
    void CountAll(const std::string& scores);
    void Add(std::string_view ranking, std::int64_t step, std::int64_t count);

    Database& _database;
    std::string _counts;                                        // the table of the steps
    std::string _own, _aboveOnStep, _stepsAbove, _steps, _add;  // statements
    std::int64_t _writer = 0;
};

}
