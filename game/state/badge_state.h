#pragma once

#include <string>
#include <vector>

#include "engine/core/fields.h"
#include "framework/names.h"

namespace Orvane {

ENUM(BadgeType, SeasonPass = 0, Mission = 1, Mail = 2, Notification = 3, Character = 4, Shop = 5, Gacha = 6)

// Which ids of each kind the player has seen and which not yet, kept on the device. Gachas are remembered elsewhere.
class BadgeStateSaveData {
public:
    // Of the ids that there are now, new ones become unread; those that are gone are forgotten.
    void UpdateData(BadgeType badgeType, const std::vector<std::string>& responseIDs);
};

}
