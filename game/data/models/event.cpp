/*
 * Builds the event catalogue from its tables and lets trial tower events be followed down to their
 * quests. GetModel goes through the event rows, and for the three kinds with content of their own,
 * EventMaker looks up the detail row by EventID and joins in quests, challenges, shop items or
 * missions. Bonus characters are added for every kind. The trial tower methods at the end work
 * differently: they look up their masters when called, going from event to towers to floors to
 * quest, so nothing of them is stored in the event.
 */
#include "game/data/models/event.h"

#include <algorithm>

#include "game/data/master_helper.h"
#include "game/data/master_tables.h"
#include "game/data/models/building.h"
#include "game/data/models/quest.h"
#include "game/data/models/shop_item_maker.h"
#include "game/data/tables/event_tables.h"
#include "game/data/tables/quest_tables.h"
#include "game/data/tables/tower_tables.h"
#include "game/state/gv.h"

namespace Orvane::Models {

namespace {

// Makes what happens in an event of each kind.
class EventMaker {
public:
    // Keeps references to the tables, so a maker is meant to live no longer than they do; GetModel
    // uses one for all its rows.
    EventMaker(const MasterTables& tables, const ItemCatalogue& items)
        : _tables(tables), _quests(tables.Get<QuestMasterCatalogue>()), _shopItems(tables, items)
    {
    }

    ChallengeEvent Challenge(const std::string& id) const
    {
        const auto& row = Need(_tables.Get<ChallengeEventCatalogue>().GetMaster(id), id);
        return {QuestsOf(row.QuestID), row.ShopID, Banner(row), Background(row)};
    }

    BossBattleEvent BossBattle(const std::string& id) const
    {
        const auto& row = Need(_tables.Get<BossBattleEventCatalogue>().GetMaster(id), id);
        // The fields are filled by position, so the braces must follow the order in
        // BossBattleEvent. The empty pair holds the place of Challenges, which the loop below
        // fills.
        BossBattleEvent event{row.ID, row.BossEnemyID, QuestsOf(row.QuestID), row.ShopID,
                              {},     Banner(row),     Background(row)};
        // Index says how many of the columns count, from the first on: with 2, challenges A and B
        // are read and C is ignored.
        for (const auto& challenge : First(row.Index, {row.ChallengeIDA, row.ChallengeIDB, row.ChallengeIDC})) {
            const auto& one = Need(_tables.Get<BossBattleChallengeCatalogue>().GetMaster(challenge), challenge);
            event.Challenges.push_back({one.Name, one.ChallengeType, one.Value, one.BonusType, one.BonusValue});
        }
        return event;
    }

    TreasureHunterEvent TreasureHunter(const std::string& id) const
    {
        const auto& row = Need(_tables.Get<TreasureHunterEventCatalogue>().GetMaster(id), id);
        TreasureHunterEvent event;
        event.ID = row.ID;
        event.QuestData = QuestsOf(row.QuestID);
        event.ShopID = row.ShopID;
        event.SpecialItem = First(
            row.Index, {row.SpecialItemA, row.SpecialItemB, row.SpecialItemC, row.SpecialItemD, row.SpecialItemE});
        // Keeps SpecialItems parallel to SpecialItem, so the same place in both refers to the same
        // item.
        for (const auto& item : event.SpecialItem) event.SpecialItems.push_back(_shopItems.Make(item));
        event.ItemsAsset = row.ItemAsset;
        event.BronzeItemID = row.BronzeItemID;
        event.SilverItemID = row.SilverItemID;
        event.GoldItemID = row.GoldItemID;
        event.TreasureMedalItemID = row.TreasureMedalItemID;
        event.EventBannerName = Banner(row);
        event.EventTopBackgroundName = Background(row);
        event.ResourceID = row.ResourceID;
        event.UIResourceID = row.UIResourceID;
        event.EventInfoCount = row.EventInfoCount;
        // The sets keep the order of the row, while the quests have been sorted by level. As a set
        // is matched to a quest by its place, BossMissionIDs has to run from the lowest level to
        // the highest.
        for (const auto& first : Ids(row.BossMissionIDs)) event.TreasureHunterMissions.push_back(MissionSet(first));
        return event;
    }

private:
    // Takes any row type with a ResourceID, so the three kinds of event share one naming scheme
    // for their images.
    static std::string Banner(const auto& row) { return "event_homeicon_" + row.ResourceID + ".png"; }
    static std::string Background(const auto& row) { return "event_bg_" + row.ResourceID + ".png"; }

    // Cuts a list down to its first count entries. Clamping makes a negative count give an empty
    // list, and keeps a large one from padding the list with empty ids: 7 of 3 still gives 3.
    static std::vector<std::string> First(int count, std::vector<std::string> ids)
    {
        ids.resize(static_cast<std::size_t>(std::clamp(count, 0, static_cast<int>(ids.size()))));
        return ids;
    }

    std::vector<EventQuest> QuestsOf(const std::string& ids) const
    {
        std::vector<EventQuest> quests;
        for (const auto& id : Split(ids, ",")) {
            const auto& row = Need(_quests.GetMaster(id), id);
            quests.push_back({row.ID, row.StageID, row.RecommendLevel});
        }
        // Sorts by recommended level; the stable sort leaves quests of equal level in their listed
        // order. Levels 30, 10, 30 become 10, 30, 30, with the first 30 still ahead of the other.
        std::ranges::stable_sort(quests, {}, &EventQuest::Difficulty);
        return quests;
    }

    // The ids of a set's missions differ in what follows their stem: 0, 1 and so on.
    TreasureHunterMissions MissionSet(const std::string& first) const
    {
        const auto& rows = _tables.Get<TreasureHunterMissionCatalogue>();
        // The size is read from the first mission alone and decides how many rows are required;
        // each of them must exist.
        const int count = Need(rows.GetMasterById(first), first).MissionsSize;
        TreasureHunterMissions set;
        for (int i = 0; i < count; ++i) {
            // Only the last character is replaced, so the first id has to end in a single digit.
            // With a size of 3, "M_0" leads to "M_0", "M_1" and "M_2".
            const auto id = first.substr(0, first.size() - 1) + std::to_string(i);
            const auto& row = Need(rows.GetMasterById(id), id);
            set.TreasureHunterMission.push_back({row.MissionsID, row.ID, row.MissionsSize, row.WinCondition,
                                                 row.ConditionValue, row.SubWinCondition, row.SubConditionValue,
                                                 row.Level, row.BonusStageID, row.BonusStageTime, row.RateSelectedD});
        }
        return set;
    }

    const MasterTables& _tables;
    const QuestMasterCatalogue& _quests;
    ShopItemMaker _shopItems;
};

// Fills three lists that are matched by place: ids, values and character data. Ids "A,,B" with
// values "20,0,50" give A 20 percent, an untouched default entry in the middle, and B 50 percent.
void AddBonusCharacters(const EventMasterCatalogue::MasterData& row, const CharacterCatalogue& characters,
                        GameEvent& event)
{
    event.EventBonusCharaIDs = Split(row.EventBonusCharaIDs, ",");
    for (const auto& text : Split(row.EventBonusEffectValues, ",")) {
        int value = 0;
        TryParseNumber(text, value);
        // Added even if the text is no number, since leaving it out would shift the later values
        // to the wrong characters.
        event.EventBonusEffectValues.push_back(value);
    }
    const auto& ids = event.EventBonusCharaIDs;
    const auto& values = event.EventBonusEffectValues;
    // A difference is only logged here. Surplus values are then ignored, and missing ones throw
    // below only if a character that is named needs one.
    if (ids.size() != values.size()) {
        LogFault("EVNCatalogue", row.ID, "特効: 対象キャラ数と効果値の数が一致しません。 EventID:" + row.EventID);
    }
    // Sized before the loop so that an empty id can be skipped and still keep its place in the
    // list.
    event.EventBonusCharacterList.resize(ids.size());
    for (std::size_t i = 0; i < ids.size(); ++i) {
        if (ids[i].empty()) continue;
        if (i >= values.size()) throw ArgumentException("fewer EventBonusEffectValues than EventBonusCharaIDs");
        const auto& character = Need(characters.GetCharacter(ids[i]), ids[i]);
        event.EventBonusCharacterList[i] = {character.ID,         character.Name,   character.Rarity,
                                            character.Attributes, character.ATKLR,  character.DEF,
                                            character.HP,         WeaponType::None, values[i]};
    }
}

}

std::shared_ptr<const EventCatalogue> EventCatalogue::GetModel(const MasterTables& tables, const ItemCatalogue& items)
{
    const EventMaker maker(tables, items);
    const auto& characters = tables.Get<CharacterCatalogue>();
    const auto& rows = tables.Get<EventMasterCatalogue>().DataList;
    const auto model = std::make_shared<EventCatalogue>();
    model->MasterName = "EVNCatalogue";
    model->Events = ShareEach<GameEvent>("EVNCatalogue", rows, [&](const auto& row, GameEvent& event) {
        event.EventType = row.EventType;
        event.EventID = row.EventID;
        event.EventName = row.EventName;
        // EventID is the key into the detail table of the event's kind. For kinds other than these
        // three, no detail row is looked up and the three members stay at their defaults.
        if (row.EventType == GameEventType::BossBattle) event.BossBattleEvent = maker.BossBattle(row.EventID);
        if (row.EventType == GameEventType::Challenge) event.ChallengeEvent = maker.Challenge(row.EventID);
        if (row.EventType == GameEventType::TreasureHunter) {
            event.TreasureHunterEvent = maker.TreasureHunter(row.EventID);
        }
        event.StartDate = DateTime::Parse(row.StartDate);
        event.AchievableEndDate = DateTime::Parse(row.AchievableEndDate);
        event.EndDate = DateTime::Parse(row.EndDate);
        // The text is kept as written in the row, next to the parsed date.
        event.AchievableEndDateString = row.AchievableEndDate;
        AddBonusCharacters(row, characters, event);
    });
    return model;
}

std::shared_ptr<const TrialTowerEvent> GameEvent::GetTrialTowerEvent() const
{
    const auto events = MasterHelper::GetMaster<TowerGroupCatalogue>("TWGCatalogue");
    // The result points at one event but shares ownership of the whole catalogue, so it stays
    // valid for as long as the caller holds it. If the event pointer is null, the result tests as
    // false even though it holds the catalogue.
    return {events, events->GetEvent(EventID)};
}

std::vector<TrialTower> TrialTowerEvent::GetTowers() const
{
    const auto catalogue = MasterHelper::GetMaster<TowerCatalogue>("TWRCatalogue");
    const auto mine = catalogue->GetTowersByGroupID(ID);
    // Copies the towers into a vector of the caller's own while the local pointer still holds the
    // catalogue.
    return {mine.begin(), mine.end()};
}

std::vector<TrialTowerFloor> TrialTower::GetFloors() const
{
    const auto catalogue = MasterHelper::GetMaster<TowerFloorCatalogue>("TWFCatalogue");
    const auto mine = catalogue->GetFloors(ID);
    return {mine.begin(), mine.end()};
}

// Searches the global quest list from the front and shares the model found there. Callers must
// expect null if no quest has this id.
std::shared_ptr<const Quest> TrialTowerFloor::GetQuest() const
{
    for (const auto& quest : gv::Instance().QuestList()) {
        if (quest->ID == QuestID) return quest;
    }
    return nullptr;
}

}
