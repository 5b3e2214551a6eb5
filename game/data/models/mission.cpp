/*
 * Builds the mission catalogue by joining missions with their rewards and events, and adds the
 * categories of the mission screen. Reward names are resolved here, from the character and item
 * tables or from the special names passed in, so readers of the model need no further lookup.
 * Start and end dates come from the event where a mission has one.
 */
#include "game/data/models/mission.h"

#include "game/data/master_tables.h"
#include "game/data/models/building.h"
#include "game/data/special_item_detail.h"
#include "game/data/tables/character_tables.h"
#include "game/data/tables/event_tables.h"
#include "game/data/tables/item_tables.h"
#include "game/data/tables/mission_tables.h"

namespace Orvane::Models {

namespace {

// Keeps references to the tables and names it is given, so it must not outlive them; GetModel uses
// it as a local for one build.
class RewardMaker {
public:
    RewardMaker(const MasterTables& tables, const SpecialItemDetail& names)
        : _rewards(tables.Get<MissionRewardCatalogue>()),
          _characters(tables.Get<CharacterCatalogue>()),
          _items(tables.Get<ItemMasterCatalogue>()),
          _names(names)
    {
    }

    std::shared_ptr<const MissionReward> Make(const std::string& id) const
    {
        const auto& row = Need(_rewards.GetMasterByID(id), id);
        const auto reward = std::make_shared<MissionReward>();
        reward->Name = row.Name;
        // Index says how many of the contents are in use, and the cap keeps the loop within three
        // entries: 2 reads entries 0 and 1, 5 reads 0 to 2, and 0 or less reads none.
        for (int i = 0; i < std::min(row.Index, 3); ++i) {
            const auto& [type, itemID, count] = row.Contents[static_cast<std::size_t>(i)];
            // An id in the row is dropped for types that don't use one, so ItemID is empty exactly
            // when HasID is false or the row has none.
            reward->ItemDatas.push_back({NameOf(type, itemID), type, HasID(type) ? itemID : "", count});
        }
        return reward;
    }

private:
    static bool HasID(ItemType type)
    {
        return type == ItemType::Character || type == ItemType::MaterialItem || type == ItemType::GachaTicket ||
               type == ItemType::TreHun || type == ItemType::ScoutTicket;
    }

    // Types with a fixed name are answered first, then those without an id, so the table lookups
    // are reached only with an id that means something. An unknown character or item gives an
    // empty name here and doesn't stop the build.
    std::string NameOf(ItemType type, const std::string& id) const
    {
        if (type == ItemType::FreeOrb || type == ItemType::PaidOrb) return _names.OrbShowName;
        if (type == ItemType::G) return _names.GoldShowName;
        if (type == ItemType::TokenRecoverItem) return _names.TokenRecoverShowName;
        if (!HasID(type)) return "";
        if (type == ItemType::Character) {
            const auto* character = _characters.GetCharacter(id);
            return character ? character->Name : "";
        }
        const auto* item = _items.GetItemByID(id);
        return item ? item->Name : "";
    }

    const MissionRewardCatalogue& _rewards;
    const CharacterCatalogue& _characters;
    const ItemMasterCatalogue& _items;
    const SpecialItemDetail& _names;
};

}

std::shared_ptr<const MissionCatalogue> MissionCatalogue::GetModel(const MasterTables& tables,
                                                                   const SpecialItemDetail& names)
{
    const RewardMaker rewards(tables, names);
    const auto& events = tables.Get<EventMasterCatalogue>();
    const auto& rows = tables.Get<MissionMasterCatalogue>().Missions;

    const auto model = std::make_shared<MissionCatalogue>();
    model->MasterName = "MISCatalogue";
    model->Missions = ShareEach<Mission>("MISCatalogue", rows, [&](const auto& row, Mission& mission) {
        mission.Name = row.Name;
        mission.MissionType = row.MissionType;
        mission.ClearConditionType = row.ConditionType;
        mission.ClearConditionCount = row.ClearConditionCount;
        mission.ClearConditionParam1 = row.ClearConditionParam1;
        mission.ClearConditionParam2 = row.ClearConditionParam2;
        mission.ClearConditionParam3 = row.ClearConditionParam3;
        mission.NextMissionID = row.NextMissionID;
        mission.RotationDay = row.RotationDay;
        mission.TransitionType = row.TransitionType;
        mission.TransitionParam = row.TransitionParam;
        mission.RewardID = row.RewardID;
        // Without a reward id the pointer stays null, so readers must check it.
        if (Mission::IsValidId(row.RewardID)) mission.MissionReward = rewards.Make(row.RewardID);
        mission.SeasonPassCategory = row.SeasonPassCategory;
        mission.PassPoint = row.PassPoint;
        mission.Priority = row.Priority;
        mission.EventID = row.EventID;
        // An event id that is given has to exist in the event table. The mission's own dates are
        // then not read at all.
        const auto* event =
            Mission::IsValidId(row.EventID) ? &Need(events.GetEvent(row.EventID), row.EventID) : nullptr;
        mission.StartDate = DateTime::Parse(event ? event->StartDate : row.StartDate);
        mission.EndDate = DateTime::Parse(event ? event->EndDate : row.EndDate);
    });
    for (const auto& row : tables.Get<MissionCategoryCatalogue>().MissionCategories) {
        model->MissionCategories.push_back({row.Name, row.Type, row.IconAssets, row.Priority, row.IsPermanent});
    }
    return model;
}

}
