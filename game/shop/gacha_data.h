#pragma once

#include <memory>

#include "game/data/models/gacha.h"

namespace Orvane {

// A gacha that is offered now.
struct GachaData {
    int GranteePoint = 0;  // the player's points for its exchange
    std::shared_ptr<const Models::GachaDetail> GachaMaster;

    void UpdateCurrentUserGachaLimitPoint();
};

}
