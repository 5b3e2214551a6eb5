#pragma once

#include <memory>

#include "game/data/models/mission.h"
#include "game/data/user/user_mission.h"

namespace Orvane {

// One of the player's missions with its master row.
struct MissionData {
    Orvane::UserMission UserMission;
    std::shared_ptr<const Models::Mission> MissionMaster;

    bool IsAvailableTime(DateTime now) const
    {
        return MissionMaster->StartDate <= now && now <= MissionMaster->EndDate;
    }
};

}
