#pragma once

#include <memory>

#include "game/data/models/season_pass.h"
#include "game/data/user/user_pass.h"

namespace Orvane {

// A running pass and how far the player has come in it.
struct SeasonPassData {
    UserPass UserSeasonPass;
    std::shared_ptr<const Models::SeasonPass> SeasonPassMaster;
};

}
