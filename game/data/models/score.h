#pragma once

#include <memory>

#include "game/data/models/master_object.h"
#include "game/data/tables/quest_tables.h"

namespace Orvane {
class MasterTables;
}

namespace Orvane::Models {

// SCR: what counts how much in a score.
struct Score : MasterObject {
    static std::shared_ptr<const Score> GetModel(const MasterTables& tables);

    ScoreData Data;
};

}
