/*
 * Holds one mission's id, progress and expiry date; the status stays a plain int until
 * MissionStatus casts it.
 */
#pragma once

#include <cstdint>
#include <string>

#include "engine/core/date_time.h"
#include "engine/core/fields.h"
#include "framework/names.h"

namespace Orvane {

ENUM(MissionState, NotClear = 0, Cleared = 1, Claimed = 2, Locked = 3)

struct UserMission {
    std::string ID;
    int Status = 0;
    std::int64_t Progress = 0;
    DateTime ExpireDate;

    /* The cast checks nothing: 2 gives Claimed, while 7 gives a value without a name. */
    MissionState MissionStatus() const { return static_cast<MissionState>(Status); }
    DateTime ParsedExpireDate() const;
};

}
