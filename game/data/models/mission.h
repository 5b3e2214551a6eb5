/*
 * Declares missions, their rewards and the categories they are shown under. A mission carries its
 * reward ready to show, with names filled in, beside the raw RewardID it came from. Missions are
 * found by id through a ModelList, while categories are a plain list in table order.
 */
#pragma once

#include "engine/core/date_time.h"
#include "game/data/item.h"
#include "game/data/master_types.h"
#include "game/data/models/master_object.h"
#include "game/data/models/model_list.h"
#include "game/data/scene_type.h"
#include "game/data/tables/rows.h"
#include "game/rules/mission_condition.h"

namespace Orvane {
class MasterTables;
struct SpecialItemDetail;
}

namespace Orvane::Models {

struct MissionRewardContent {
    std::string Name;
    ItemType Type = ItemType::NoneItem;
    // Empty for types that have no id, such as orbs.
    std::string ItemID;
    int ItemCount = 0;
};

struct MissionReward {
    std::string Name;
    std::vector<MissionRewardContent> ItemDatas;
};

struct Mission {
    // ModelList indexes missions by this text, so it must be set before the list is made.
    std::string ID;
    std::string Name;
    Models::MissionType MissionType = Models::MissionType::Daily;
    MissionCondition ClearConditionType = {};
    int ClearConditionCount = 0;
    std::string ClearConditionParam1;
    std::string ClearConditionParam2;
    std::string ClearConditionParam3;
    std::string NextMissionID;
    int RotationDay = 0;
    SceneType TransitionType = SceneType::NoTransition;
    std::string TransitionParam;
    std::string RewardID;
    std::shared_ptr<const Models::MissionReward> MissionReward;  // may be none
    SeasonPassType SeasonPassCategory = SeasonPassType::None;
    int PassPoint = 0;
    int Priority = 0;
    DateTime StartDate;  // those of its event, if it has one
    DateTime EndDate;
    std::string EventID;

    // Tells only whether the text names something at all, not whether a table has that id. It is
    // used for reward and event ids before they are looked up.
    static bool IsValidId(std::string_view text) { return !IsNone(text); }
};

struct MissionCategory {
    std::string Name;
    MissionType Type = MissionType::Daily;
    std::string IconAssets;
    int Priority = 0;
    bool IsPermanent = false;
};

// MIS and MSC: the missions and the categories of their screen.
struct MissionCatalogue : MasterObject {
    static std::shared_ptr<const MissionCatalogue> GetModel(const MasterTables& tables, const SpecialItemDetail& names);

    ModelList<Mission> Missions;
    std::vector<MissionCategory> MissionCategories;
};

}
