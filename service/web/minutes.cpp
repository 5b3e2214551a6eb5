/*
 * Keeps the slowest call and the number of errors between two lines and hands them out as text, at
 * most once a minute.
 */
#include "service/web/minutes.h"

#include <algorithm>
#include <utility>

namespace service {

void Minutes::Count(Clock::duration took, bool hasFailed)
{
    _slowest = std::max(_slowest, took);
    _errors += hasFailed;
}

std::string Minutes::Tell(Clock::time_point now, std::size_t players, std::size_t rooms)
{
    if (now < _next) return {};
    _next = now + std::chrono::minutes(1);
    // Slowest and errors start again from zero here, even if the line is then held back as a
    // repeat.
    const auto slowest = std::chrono::duration_cast<std::chrono::milliseconds>(std::exchange(_slowest, {})).count();
    const auto line = std::to_string(players) + " players, " + std::to_string(rooms) + " rooms, slowest call " +
                      std::to_string(slowest) + " ms, " + std::to_string(std::exchange(_errors, 0)) + " errors";
    if (line == _told) return {};
    return _told = line;
}

}
