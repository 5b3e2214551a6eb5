#pragma once

#include <array>

#include "engine/core/date_time.h"
#include "game/data/item.h"
#include "game/data/master_types.h"
#include "game/data/models/master_object.h"
#include "game/data/models/model_list.h"
#include "game/rules/pass_tiers.h"

namespace Orvane {
class MasterTables;
}

namespace Orvane::Models {

struct SeasonPassReward {
    Orvane::PassRank PassRank = Orvane::PassRank::Normal;
    ItemType RewardItemType = ItemType::NoneItem;
    std::string ItemID;
    int ItemCount = 0;
    bool Boostable = false;
    bool IsPickup = false;
};

// One tier of a pass.
struct SeasonPassDetail {
    int PassPoint = 0;  // from the start of the pass
    int Tier = 0;
    std::array<SeasonPassReward, 3> Rewards;  // the normal, the gold and the black one
};

struct SeasonPass {
    std::string ID;
    std::string Name;
    SeasonPassType PassType = SeasonPassType::None;
    int RepeatPoint = 0;  // for each reward after the last tier; 0 for none
    Orvane::ItemType ItemType = Orvane::ItemType::NoneItem;
    std::string ItemID;
    int ItemCount = 0;
    bool Skipable = false;
    int BoostRate = 0;
    std::vector<SeasonPassDetail> Details;
    Rules::PassTiers Tiers;
    DateTime StartDate;
    DateTime EndDate;
    std::string BannerName;
};

// SEP: the season and event passes.
struct SeasonPassCatalogue : MasterObject {
    static std::shared_ptr<const SeasonPassCatalogue> GetModel(const MasterTables& tables);

    ModelList<SeasonPass> SeasonPasses;
};

}
