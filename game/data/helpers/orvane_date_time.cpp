/*
 * Shifts the backend's UTC to Japan's clock, nine hours ahead, so 20:00 UTC is already 05:00 of
 * the next day.
 */
#include "game/data/helpers/orvane_date_time.h"

#include "framework/clock/backend_chrono.h"
#include "game/rules/game_time.h"

namespace Orvane::OrvaneDateTime {

DateTime Now() { return Rules::ToFakeJST(BackendChrono::UtcNow()); }

}
