/*
 * Small helpers for making models from rows: they log faults, split columns and stop a row that
 * can't be used. What they throw inside MakeEach costs just that one row.
 */
#include "game/data/models/building.h"

#include "engine/core/log.h"

namespace Orvane::Models {

void LogFault(std::string_view table, std::string_view id, std::string_view what)
{
    LogError(Format("{0}, {1}: {2}", table, id, what));
}

void LogLeftOut(std::string_view table, std::string_view id)
{
    // Takes the reason from the exception being handled, so it has to be called while the catch
    // block is still running.
    LogFault(table, id, MessageOf(std::current_exception()) + "; the row is left out");
}

void FailMissing(std::string_view id) { throw KeyNotFoundException("there is no \"" + std::string(id) + "\""); }

std::vector<std::string> Ids(std::string_view column) { return Split(column, ",", true); }

// An empty name stays empty, so that "no picture" doesn't turn into a file called ".png".
std::string Picture(std::string_view name) { return name.empty() ? "" : std::string(name) + ".png"; }

int WithinColumns(int index, std::size_t count)
{
    // The index is a number of groups, not a place, so count itself is allowed: with 3 groups 0 to
    // 3 pass, while -1 and 4 throw.
    if (index < 0 || index > static_cast<int>(count)) {
        throw ArgumentOutOfRangeException(Format("Index {0} of {1} columns", index, count));
    }
    return index;
}

}
