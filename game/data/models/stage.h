#pragma once

#include "game/data/clear_type.h"
#include "game/data/master_types.h"
#include "game/data/models/master_object.h"
#include "game/data/models/model_list.h"

namespace Orvane {
class MasterTables;
}

namespace Orvane::Models {

// STG: the course of a quest.
struct Stage : MasterObject {
    static ModelList<Stage> GetModels(const MasterTables& tables);

    std::string Name;
    std::string Environment;
    std::string BGName;
    int Difficulty = 0;                   // of the first quest that is played there
    std::vector<std::string> SectionIDs;  // in course order
};

// SCT: a part of a course, with a pool of blocks.
struct Section : MasterObject {
    static ModelList<Section> GetModels(const MasterTables& tables);

    std::vector<std::string> BlockIDs;
    ClearType Conditions = ClearType::None;
    std::string Value01;  // by condition: a distance, a boss, a number of blocks
    std::string Value02;  // "MS": the host draws the blocks in advance
    Models::LotteryType LotteryType = Models::LotteryType::FirstFree;

    ClearType GetClearType() const { return Conditions; }
};

// BLK: a block of a course.
struct Block : MasterObject {
    static ModelList<Block> GetModels(const MasterTables& tables);

    std::string Template;
    int Limit = 0;     // how often it may come in a section; 0 for always
    int Interval = 0;  // how many others must come between
    int Ratio = 0;     // its weight
    std::vector<std::string> GenerateIDs;
    bool IsJunction = false;
    bool IsWarp = false;
};

}
