#include "engine/app/notifications.h"

#include "engine/app/outside.h"
#include "engine/core/log.h"

namespace engine {

void Notifications::Schedule(int id, Notification what)
{
    _due[id] = DateTime::UtcNow().AddSeconds(what.after);
    _scheduled[id] = std::move(what);
}

void Notifications::ShowDue(bool isInFront)
{
    const auto now = DateTime::UtcNow();
    for (auto due = _due.begin(); due != _due.end();) {
        if (now < due->second) {
            ++due;
            continue;
        }
        const auto found = _scheduled.extract(due->first);
        due = _due.erase(due);
        if (found.empty() || isInFront) continue;  // cancelled, or seen anyway
        StartOutside({"notify-send", "--", found.mapped().title, found.mapped().text},
                     [] { LogOnce(LogLevel::Warning, "The desktop shows no notifications."); });
    }
}

}
