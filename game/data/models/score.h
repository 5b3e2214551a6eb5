#pragma once

#include <memory>
#include <vector>

#include "game/data/models/master_object.h"

namespace Orvane {
class MasterTables;
}

namespace Orvane::Models {

struct ScoreData {
    int BossHPRate = 0;  // percentages, as are those named rates below
    int BossRushScore = 0;
    int TeamMaxHPScore = 0;
    int ClearTimeRate = 0;
    int RedCoinScore = 0;
    int YellowCoinScore = 0;
    int SuccessLiftScore = 0;
    std::vector<int> DifficultyRate;  // from difficulty 1 on
};

// SCR: what counts how much in a score.
struct Score : MasterObject {
    static std::shared_ptr<const Score> GetModel(const MasterTables& tables);

    ScoreData Data;
};

}
