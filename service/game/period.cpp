/*
 * Compares a moment with a period that a table gives as text.
 */
#include "service/game/period.h"

#include "engine/core/log.h"
#include "game/data/tables/rows.h"

namespace service {

namespace {

// An open end counts as read and leaves time as it was, so the widest limits set by IsRunning
// stay.
bool Read(const std::string& text, DateTime& time) { return Models::IsNone(text) || DateTime::TryParse(text, time); }

}

bool IsRunning(const std::string& id, const std::string& start, const std::string& end, DateTime now)
{
    auto from = DateTime::MinValue;
    auto to = DateTime::MaxValue;
    if (!Read(start, from) || !Read(end, to) || from > to) {
        LogOnce(LogLevel::Warning, id + " has no sensible period: \"" + start + "\" to \"" + end + "\"");
        return false;
    }
    return from <= now && now <= to;
}

}
