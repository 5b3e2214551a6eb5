#pragma once

#include "framework/records/record_object.h"
#include "game/data/clear_type.h"
#include "game/data/master_types.h"
#include "game/data/tables/rows.h"

// The courses: a stage is a chain of sections, a section draws its blocks from a pool.
namespace Orvane::Models {

// STG: the stages.
struct StageCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string Name;
        std::string BGName;
        std::string Environment;
        int Difficulty = 0;
        std::string SectionIDs;  // SCT ids with commas between, in course order
    };
    Rows<MasterData, &MasterData::ID> Stages;
};

// SCT: the sections.
struct SectionCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        ClearType Conditions = ClearType::None;
        std::string Value01;  // by condition: a distance, a boss, a number of blocks
        std::string Value02;  // "MS": the host draws the blocks in advance
        Models::LotteryType LotteryType = Models::LotteryType::FirstFree;
        std::string BlockIDs;  // BLK ids with commas between
    };
    Rows<MasterData, &MasterData::ID> Sections;
};

// BLK: the blocks.
struct BlockCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string Template;
        int Limit = 0;            // how often it may come in a section; 0 for always
        int Interval = 0;         // how many others must come between
        int Ratio = 0;            // its weight
        std::string GenerateID1;  // gimmicks of its spawners, with commas between
        std::string GenerateID2;
        std::string GenerateID3;
        bool IsJunction = false;
        bool IsWarp = false;
    };
    Rows<MasterData, &MasterData::ID> Blocks;
};

// A trap of the course. Each has a file of its own, named by its id.
struct Trap : Host::RecordObject {
    int HP = 0;
    int ATK = 0;
    int Hit = 0;
    int Time = 0;
    int Damage = 0;
    int ActivateType = 0;
    int EffectType = 0;
    std::string Asset;  // of its template: Traps/ID/Asset
};

}
