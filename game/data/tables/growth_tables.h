#pragma once

#include "engine/core/columns.h"
#include "framework/records/record_object.h"
#include "game/data/tables/rows.h"

namespace Orvane::Models {

// One level of a character.
struct GrowthData {
    int LV = 0;
    int EXP = 0;  // all that is needed to reach the level
    int HP = 0;   // what the level adds to the character's own
    int ATK = 0;
    int DEF = 0;
    int Cost = 0;  // the coins for all of the way there
};

// GRW: the levels of the characters, one curve for each group.
struct GrowthCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string GroupID;
        int LV = 0;
        int EXP = 0;  // all that is needed to reach the level
        int Cost = 0;
        int HP = 0;  // what the level adds to the character's own
        int ATK = 0;
        int DEF = 0;
    };
    Rows<MasterData, &MasterData::ID, &MasterData::GroupID> Groups;

    auto GetGroup(std::string_view ID) const { return Groups.All<&MasterData::GroupID>(ID); }
    std::vector<GrowthData> GetLevels(std::string_view ID) const;
};

// GIG: what one step of a skill costs.
struct GrowthItemGroupCatalogue : Host::RecordObject {
    struct Material {
        std::string MaterialID;
        int MaterialValue = 0;
    };
    struct MasterData {
        std::string ID;
        int Cost = 0;
        int Index = 0;                             // the step
        Columns<Material, 7, ByLetter> Materials;  // MaterialIDA, MaterialValueA to G
    };
    Rows<MasterData, &MasterData::ID> Groups;

    const MasterData* GetGroup(std::string_view ID) const { return Groups.Find(ID); }
};

// GPG: where each level of the player begins, from level 1 to the highest.
struct GrowthPlayerGroup {
    int Level = 0;
    std::int64_t Experience = 0;
};
struct GrowthPlayerGroupCatalogue : Host::RecordObject {
    Rows<GrowthPlayerGroup> GrowthPlayerGroups;
};

}
