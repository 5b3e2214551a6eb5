/*
 * Checks that ids in the content tables lead to rows that exist. Plain cases are driven by a table
 * of columns and their targets. Columns whose target hangs on another cell, such as the kind of an
 * item or event, have functions of their own, which fall back on the same lookup and wording.
 * Beyond mere existence it compares shop prices with the store's, looks for quests without team
 * rewards, and finds rows that follow each other in a circle. Findings are reported and the checks
 * go on, so one run shows them together.
 */
#include <algorithm>
#include <map>

#include "engine/core/files.h"
#include "engine/core/text.h"
#include "game/data/item.h"
#include "tools/content_check/checks.h"
#include "tools/content_check/content_tables.h"

namespace Orvane {

namespace {

// Columns that hold ids of another table, one or several with commas between. A star stands for any ending.
struct Reference {
    std::string_view table;
    std::string_view column;
    std::string_view to;    // a table, or a column of one: "GRW.GroupID"
    bool isNeeded = false;  // may neither be empty nor "None"
};
constexpr bool Needed = true;

// A new column of ids belongs here if its target is the same in every row. If the target depends
// on another cell, it would be wrong for some rows: SCT.Value01 is an enemy only under one
// condition, and is checked in CheckReferences.
constexpr Reference References[] = {
    {"BBE", "BossEnemyID", "EMY", Needed},
    {"BBE", "ChallengeID*", "BBC"},
    {"BBE", "QuestID", "QST", Needed},
    {"BBE", "ShopID", "SHP"},
    {"BCQ", "QuestID", "QST", Needed},
    {"CGB", "CharacterID", "CHR", Needed},
    {"CGB", "ConditionMaterialsID", "CGM"},
    {"CGB", "PrePanelID", "CGB"},
    {"CGM", "MaterialId*", "ITM"},
    {"CHE", "QuestID", "QST", Needed},
    {"CHE", "ShopID", "SHP"},
    {"CHR", "GrowthGroupID", "GRW.GroupID", Needed},
    {"CHR", "GrowthItemEvol*", "GIG", Needed},
    {"CHR", "VoiceID", "CHV"},
    {"EMY", "BossEnemyID", "BEN"},
    {"EMY", "DropItemIDs", "ITM"},
    {"EMY", "SkillPatterns", "ESP"},
    {"ESK", "CharacterID", "EMY"},
    {"ESP", "SkillIDs", "ESK", Needed},
    {"EVN", "EventBonusCharaIDs", "CHR"},
    {"GAH", "Rarity*", "GAT", Needed},
    {"GAH", "UseTicket*", "ITM"},
    {"GAT", "ContentID", "CHR", Needed},
    {"GIG", "MaterialID*", "ITM"},
    {"HomeStage", "RewardCoinTableID", "QRW", Needed},
    {"HomeStage", "RewardItemTableID", "QRW", Needed},
    {"HomeStage", "StageID", "QST.StageID", Needed},  // of the quest that opens it
    {"LGB", "LoginBonusRewardID", "LBR", Needed},
    {"MIS", "EventID", "EVN"},
    {"MIS", "NextMissionID", "MIS"},
    {"MIS", "RewardID", "MRD"},
    {"MLB", "DropRewardID", "QRW"},
    {"MLB", "QuestID", "QST", Needed},
    {"QRW", "DetailGroupID*", "QRD"},
    {"QST", "BossEnemyID", "EMY"},
    {"QST", "ChallengeRewardID", "QRW"},
    {"QST", "DropRewardID", "QRW"},
    {"QST", "Enemy", "EMY"},
    {"QST", "FirstTimeRewardID", "QRW"},
    {"QST", "QuestMissionIDs", "QMI"},
    {"QST", "ReOpenFirstTimeRewardID", "QRW"},
    {"QST", "RedCoinRewardID", "QRW"},
    {"QST", "ReleaseConditionQuestID", "QST"},
    {"QST", "StageID", "STG", Needed},
    {"QST", "TreasureBoxRewardID", "QRW"},
    {"QST", "TreasureHuntRewardID", "QRW"},
    {"QST", "YelloCoinRewardID", "QRW"},
    {"RBS", "BingoTableID", "BNT", Needed},
    {"RBS", "RouletteTableID", "RLT", Needed},
    {"SCT", "BlockIDs", "BLK", Needed},
    {"SED", "SeasonPassID", "SEP", Needed},
    {"SKL", "CharacterID", "CHR"},
    {"SKL", "GrowthItem", "GIG"},
    {"SPT", "CostID", "SPC", Needed},
    {"SPT", "ItemGroupID", "SPD", Needed},
    {"SPT", "ShopID", "SHP", Needed},
    {"STG", "SectionIDs", "SCT", Needed},
    {"THE", "BossMissionIDs", "THM", Needed},
    {"THE", "BronzeItemID", "ITM", Needed},
    {"THE", "GoldItemID", "ITM", Needed},
    {"THE", "QuestID", "QST", Needed},
    {"THE", "ShopID", "SHP"},
    {"THE", "SilverItemID", "ITM", Needed},
    {"THE", "SpecialItem*", "SPT"},
    {"THE", "TreasureMedalItemID", "ITM", Needed},
    {"THM", "BonusStageID", "STG"},
    {"TWF", "QuestID", "QST", Needed},
    {"TWF", "TowerId", "TWR", Needed},
    {"TWG", "EventID", "EVN"},
    {"TWR", "GroupID", "TWG", Needed},
};

// Columns by which rows of one table follow each other. Whoever walks along them must get to an end.
struct Chain {
    std::string_view table;
    std::string_view column;
};
// Each of these stands in References too, pointing at its own table. That is where an unknown id
// is reported, so CheckChain may simply stop at one.
constexpr Chain Chains[] = {{"CGB", "PrePanelID"}, {"MIS", "NextMissionID"}, {"QST", "ReleaseConditionQuestID"}};

void CheckId(ContentTables& tables, const TableRow& row, std::string_view column, const std::string& id,
             std::string_view to)
{
    // The target goes to Values as it stands, so a table and a column such as "GRW.GroupID" are
    // looked up in the same way.
    if (!tables.Values(to).contains(id)) {
        tables.Report(row, column, "there is no \"" + id + "\" in " + std::string(to));
    }
}

void CheckReference(ContentTables& tables, const Reference& reference)
{
    for (const auto& row : tables.Rows(reference.table)) {
        for (const auto* column : row.Family(reference.column)) {
            const auto ids = row.List(column->name);
            // An empty cell gives no ids, and the loop below would pass it without a word.
            if (reference.isNeeded && ids.empty()) tables.Report(row, column->name, "is missing");
            for (const auto& id : ids) {
                // In a needed column "None" is looked up like any other id, and so is reported
                // unless the target has it.
                if (reference.isNeeded || !IsNone(id)) CheckId(tables, row, column->name, id, reference.to);
            }
        }
    }
}

// A skill is named by its group: the id of its levels without their digit.
void CheckSkills(ContentTables& tables)
{
    std::set<std::string> groups;
    // Exactly one character is cut off, so a level must be a single digit: A11 and A12 both give
    // the group A1, but A110 would give A11.
    for (const auto& row : tables.Rows("SKL")) groups.insert(row.Name().substr(0, row.Name().size() - 1));
    const auto check = [&](std::string_view table, std::string_view columns, bool isNeeded) {
        for (const auto& row : tables.Rows(table)) {
            for (const auto* column : row.Family(columns)) {
                const auto id = row.Text(*column);
                // The whole cell is one id here, unlike in CheckReference, which splits it.
                if ((isNeeded || !IsNone(id)) && !groups.contains(id)) {
                    tables.Report(row, column->name, "there is no skill \"" + id + "\"");
                }
            }
        }
    };
    check("CHR", "NormalATK", Needed);
    check("CHR", "SkillAction", Needed);
    check("CHR", "SkillPassive*", false);
    check("CHR", "SkillEffective*", false);
    check("EMY", "SkillPassive*", false);
}

void CheckItem(ContentTables& tables, const TableRow& row, std::string_view column, const std::string& id,
               ItemType kind)
{
    const auto& items = tables.Rows("ITM");
    const auto item = std::ranges::find(items, id, &TableRow::Name);
    // The id is known to be absent, so CheckId is called only for its report.
    if (item == items.end()) return CheckId(tables, row, column, id, "ITM");
    if (item->Text("ItemType") != Name(kind)) {
        tables.Report(row, column, id + " is a " + item->Text("ItemType") + ", not a " + Name(kind));
    }
}

// The device's store takes its own price, whatever the shop shows.
void CheckPrice(ContentTables& tables, const TableRow& row, std::string_view column, const std::string& product)
{
    const auto& products = tables.Rows("PDT");
    const auto sold = std::ranges::find(products, product, [](const auto& one) { return one.Text("ProductID"); });
    if (sold == products.end()) return CheckId(tables, row, column, product, "PDT.ProductID");
    // The price stands beside the id under a like name: ItemID goes with ItemCount. If that says
    // 480 and the product's Price is 650, the report goes to ItemCount, not to the id.
    const auto count = Replace(column, "ID", "Count");
    if (row.Number(count) != sold->Number("Price")) {
        tables.Report(row, count, "the store asks for " + sold->Text("Price") + " yen");
    }
}

// Whatever can be owned or paid stands in two columns: its kind, and an id that only some kinds have.
void CheckThings(ContentTables& tables, const TableRow& row)
{
    for (const auto& column : row.Columns()) {
        // Pairs are found by name alone: RewardID1 looks for RewardType1. The search minds
        // capitals, so a column ending in "Id" is passed over.
        if (column.name.find("ID") == column.name.npos) continue;
        const auto* kind = row.Find(Replace(column.name, "ID", "Type"));
        // Other columns may happen to be named so. Only one whose type is the enum ItemType tells
        // what the id means.
        if (!kind || kind->type().info != &typeid(ItemType)) continue;
        const auto id = row.Text(column);
        // A kind that can't be read becomes NoneItem, which has no case below, so its id is not
        // checked.
        const auto type = Parse(row.Text(*kind), ItemType::NoneItem);
        switch (type) {
            case ItemType::Character:
                CheckId(tables, row, column.name, id, "CHR");
                break;
            case ItemType::LimitPoint:
                CheckId(tables, row, column.name, id, "GAH");
                break;
            case ItemType::Money:
                CheckPrice(tables, row, column.name, id);
                break;
            case ItemType::MaterialItem:
            // These kinds share the table ITM, so it isn't enough that the id exists: a ticket's
            // id under MaterialItem would be found and still be wrong.
            case ItemType::GachaTicket:
            case ItemType::ScoutTicket:
            case ItemType::TreHun:
                CheckItem(tables, row, column.name, id, type);
                break;
            // For the remaining kinds the id is not looked at, whatever it holds.
            default:
                break;
        }
    }
}

// All quests but the lesson can be run together, and a team hopes for more than one gets alone.
void CheckTeamBonus(ContentTables& tables)
{
    const std::string lesson = "settings/Configurations/TutorialSettings.json";
    // Without rows in MLB every quest would be reported, and without the settings the lesson could
    // not be told from the others.
    if (tables.Rows("MLB").empty() || !tables.HasFile(lesson)) return;
    const auto first = Json::Parse(ReadFile(tables.Folder() + "/" + lesson), lesson)["QuestID"].AsString();
    for (const auto& quest : tables.Rows("QST")) {
        const bool isForOne = quest.Text("QuestType") == "Home" || quest.Name() == first;
        if (isForOne || tables.Values("MLB.QuestID").contains(quest.Name())) continue;
        tables.Report(quest, "ID", "MLB has no rows for it, so a team earns nothing more");
    }
}

void CheckEvent(ContentTables& tables, const TableRow& row)
{
    // The kind of event decides which table its id is sought in. A new kind needs an entry here,
    // as at() throws for a key it doesn't have.
    static const std::map<std::string, std::string_view> kinds = {
        {"TreasureHunter", "THE"}, {"Challenge", "CHE"}, {"BossBattle", "BBE"}, {"TrialTower", "TWG"}};
    CheckId(tables, row, "EventID", row.Text("EventID"), kinds.at(row.Text("EventType")));
}

void CheckChain(ContentTables& tables, const Chain& chain)
{
    std::map<std::string, std::string> next;
    // Holds the follower of each row by name. A name that isn't a key ends the walk, be it empty,
    // "None" or unknown.
    for (const auto& row : tables.Rows(chain.table)) next[row.Name()] = row.Text(chain.column);
    for (const auto& row : tables.Rows(chain.table)) {
        std::string at = next[row.Name()];
        // The count of steps is needed for rows that lead into a circle without being in it. With
        // A to B, B to C and C to B, the walk from A goes round B and C and stops after three
        // steps without a report; B and C each come back to themselves and are reported. A row
        // that names itself is caught before the first step.
        for (std::size_t steps = 0; steps < next.size() && at != row.Name() && next.contains(at); ++steps) {
            at = next[at];
        }
        if (at == row.Name()) tables.Report(row, chain.column, "leads back to itself");
    }
}

}

void CheckReferences(ContentTables& tables)
{
    for (const auto& reference : References) CheckReference(tables, reference);
    CheckSkills(tables);
    for (const auto* row : tables.AllRows()) CheckThings(tables, *row);
    for (const auto& row : tables.Rows("EVN")) CheckEvent(tables, row);
    CheckTeamBonus(tables);
    for (const auto& row : tables.Rows("SCT")) {
        // Value01 holds an enemy only where the section ends with a boss; under other Conditions
        // it isn't looked up.
        if (row.Text("Conditions") == "DefeatBoss") CheckId(tables, row, "Value01", row.Text("Value01"), "EMY");
    }
    for (const auto& chain : Chains) CheckChain(tables, chain);
}

}
