#pragma once

#include "engine/core/date_time.h"
#include "game/data/master_types.h"
#include "game/data/models/master_object.h"
#include "game/data/models/model_list.h"
#include "game/data/rarity.h"

namespace Orvane {
class MasterTables;
}

namespace Orvane::Models {

struct GachaCharacter {
    std::string CharacterID;
    std::string CharacterName;
    Orvane::Rarity Rarity = Orvane::Rarity::R;
    bool IsPickUp = false;
};

struct GachaDetail {
    std::string ID;
    std::string Name;
    std::string Description;
    bool ShowLimitPoint = false;
    Rarity LowestRarity = Rarity::R;
    GachaType Type = GachaType::PaidOrb;
    GachaDrawableType DrawType = GachaDrawableType::Single;
    int CostPerDraw = 0;
    std::string OneGachaTicket;  // an item, or "None"
    std::string TenGachaTicket;
    int OrbOneRollCount = 0;  // of all four: -1 for no limit, 0 for never
    int OrbTenRollCount = 0;
    int FreeOneRollCount = 0;
    int FreeTenRollCount = 0;
    std::vector<GachaCharacter> RarityRGachaTable;
    std::vector<GachaCharacter> RaritySRGachaTable;
    std::vector<GachaCharacter> RaritySSRGachaTable;
    int Priority = 0;
    std::string TabSpriteName;
    std::vector<std::string> CharacterSpriteNames;
    std::string DoorSpriteName;
    int ShowLimitedTimeAfterLogin = 0;  // hours after the account was made; below 1 for always
    DateTime StartDate;
    DateTime EndDate;
};

// GAH: the gachas. What is drawn is up to the server.
struct Gacha : MasterObject {
    static std::shared_ptr<const Gacha> GetModel(const MasterTables& tables);

    ModelList<GachaDetail> Gachas;
};

}
