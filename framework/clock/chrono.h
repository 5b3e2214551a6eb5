#pragma once

#include <memory>
#include <optional>

#include "engine/core/date_time.h"
#include "engine/rx/stream.h"
#include "framework/names.h"

namespace Brindle {

// Somebody far away who knows the time.
class IAsyncDateTime {
public:
    virtual ~IAsyncDateTime() = default;
    virtual Stream<DateTime> UtcNow() = 0;  // once
    Stream<DateTime> Now()
    {
        return UtcNow().Map([](const DateTime& time) { return time.ToLocalTime(); });
    }
};

// A clock that isn't the device's: what it was last told, and what has passed on the engine's clock since. Before that
// it stands in the year 1.
class Chrono {
public:
    Chrono() = default;
    Chrono(std::shared_ptr<IAsyncDateTime> dateTime, float interval) { Follow(std::move(dateTime), interval); }

    // Asks now, every so many seconds, and when time was missed: in the background, asleep. An answer that fails to
    // come leaves the clock as it is.
    void Follow(std::shared_ptr<IAsyncDateTime> dateTime, float interval);
    void Reset(DateTime now);
    void Dispose() { life.Dispose(); }  // asks no more, and goes on

    DateTime UtcNow() const;
    DateTime Now() const { return UtcNow().ToLocalTime(); }

    Life life;

private:
    DateTime _offset = DateTime::SpecifyKind(DateTime::MinValue, DateTimeKind::Utc);
    std::optional<double> _since;
};

}
