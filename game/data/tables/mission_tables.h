#pragma once

#include "engine/core/columns.h"
#include "framework/records/record_object.h"
#include "game/data/master_types.h"
#include "game/data/scene_type.h"
#include "game/data/tables/item_tables.h"
#include "game/rules/mission_condition.h"

namespace Orvane::Models {

// MIS: the missions. The server judges them.
struct MissionMasterCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        Models::MissionType MissionType = Models::MissionType::Daily;
        int Priority = 0;
        SeasonPassType SeasonPassCategory = SeasonPassType::None;  // the pass that gets the points
        int PassPoint = 0;
        std::string Name;
        MissionCondition ConditionType = {};
        int ClearConditionCount = 0;
        std::string ClearConditionParam1;
        std::string ClearConditionParam2;
        std::string ClearConditionParam3;
        std::string NextMissionID;
        int RotationDay = 0;
        SceneType TransitionType = SceneType::NoTransition;  // where its button leads
        std::string TransitionParam;
        std::string RewardID;  // MRD, "None" or empty
        std::string StartDate;
        std::string EndDate;
        std::string EventID;  // EVN, "None" or empty: the mission runs as long as its event
    };
    Rows<MasterData, &MasterData::ID> Missions;
};

// MSC: the categories of the mission screen.
struct MissionCategoryCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string Name;
        MissionType Type = MissionType::Daily;
        std::string IconAssets;
        int Priority = 0;
        bool IsPermanent = false;
    };
    Rows<MasterData, &MasterData::ID> MissionCategories;
};

// MRD: what missions give.
struct MissionRewardCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string Name;
        int Index = 0;                               // how many of the contents count
        Columns<ItemColumns, 3, ByNumber> Contents;  // ItemType1 to ItemCount3
    };
    Rows<MasterData, &MasterData::ID> MissionRewards;

    const MasterData* GetMasterByID(std::string_view id) const { return MissionRewards.Find(id); }
};

// TIP: short texts with a picture.
struct TipsCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string Description;
        std::string BackgroundAsset;
        TipsSceneID SceneID = TipsSceneID::None;
        bool IsHideDLView = false;
        TipsEventType EventType = TipsEventType::None;
        int Priority = 0;
        std::string About;  // the beginning of a boss's ID, or what one has lost by; empty: anything
    };
    Rows<MasterData, &MasterData::ID> Tips;
};

}
