/*
 * Gives the tables short texts through SmallTables and checks what they make of them: cells that
 * can't be read, rows that come back each year, lookups by ID or group, and the weekly plan of the
 * boss quests. SmallTables reads its texts while it is constructed, so rows and warnings are there
 * as soon as a test asks. Later reads go through its tables member and throw when the text or the
 * name as a whole is no good.
 */
#include <gtest/gtest.h>

#include "engine/core/exception.h"
#include "game/data/tables/character_tables.h"
#include "game/data/tables/event_tables.h"
#include "game/data/tables/growth_tables.h"
#include "game/data/tables/mission_tables.h"
#include "game/data/tables/quest_tables.h"
#include "game/data/tables/roulette_tables.h"
#include "game/data/tables/shop_tables.h"
#include "game/data/tables/skill_tables.h"
#include "tests/data/small_tables.h"

using namespace Orvane;
using namespace Orvane::Models;

TEST(Tables, LeaveOutARowThatCannotBeReadAndGoOn)
{
    // Two faults with different ends: a number that can't be read costs CHR2 its row, while an
    // unknown member of an enum costs CHR3 just that cell. Capitals count, so "fire" isn't Fire.
    SmallTables small({{"CHR", R"("Characters": [
        {"ID": "CHR1", "HP": 10, "Attributes": "Fire"},
        {"ID": "CHR2", "HP": "many"},
        {"ID": "CHR3", "HP": 30, "Attributes": "fire"}])"}});

    const auto& table = small.tables.Get<CharacterCatalogue>();
    ASSERT_EQ(table.Characters.size(), 2u);
    EXPECT_EQ(table.GetCharacter("CHR1")->Attributes, Attributes::Fire);
    EXPECT_EQ(table.GetCharacter("CHR2"), nullptr);
    EXPECT_EQ(table.GetCharacter("CHR3")->HP, 30);
    EXPECT_EQ(table.GetCharacter("CHR3")->Attributes, Attributes::Nothing);
    EXPECT_EQ(small.log,
              "CHRCatalogue, CHR2, HP: expected an integer in range; the row is left out\n"
              "CHRCatalogue, CHR3, Attributes: expected a member of Orvane::Models::Attributes\n");

    // What can't be put down to a single row isn't logged but thrown: broken JSON and a table that
    // doesn't exist.
    EXPECT_THROW(small.tables.Read("CHRCatalogue", "{\"Characters\": ["), FormatException);
    EXPECT_THROW(small.tables.Read("XYZCatalogue", "{}"), KeyNotFoundException);
}

TEST(Tables, HaveARowForEachYearOfWhatComesBack)
{
    // An ID that ends in "#" stands for a row per year. The year takes the place of the sign, so
    // EVN1# gives EVN12027, EVN12028 and so on; EVN7 stays a single row.
    SmallTables small({{"EVN", R"("DataList": [{"ID": "EVN7"}, {"ID": "EVN1#", "StartDate": "2027-11-05 00:00:00",
                            "EndDate": "2028-02-29 23:59:59"}])"},
                       {"MIS", R"("Missions": [{"ID": "MIS2#", "StartDate": "2027-11-05", "EventID": "EVN1#"}])"}});
    const auto& events = small.tables.Get<EventMasterCatalogue>();
    // EVN7 and the years 2027 to 2099: 1 + 73 = 74 rows.
    EXPECT_EQ(events.DataList.size(), 1u + 2099 - 2026);
    EXPECT_EQ(events.GetEvent("EVN12027")->EndDate, "2028-02-29 23:59:59");
    EXPECT_EQ(events.GetEvent("EVN12040")->StartDate, "2040-11-05 00:00:00");
    // The end keeps its distance of one year from the start. 2041 has no 29 February, so the day
    // falls back to the 28th; 2028 has one and keeps it.
    EXPECT_EQ(events.GetEvent("EVN12040")->EndDate, "2041-02-28 23:59:59");
    // The sign is replaced in the reference too, so a mission of 2040 belongs to the event of
    // 2040.
    EXPECT_EQ(small.tables.Get<MissionMasterCatalogue>().Missions.Find("MIS22040")->EventID, "EVN12040");
}

TEST(Tables, FindRowsAndGroupsInTheirOrder)
{
    SmallTables small({{"GRW", R"("Groups": [
                            {"ID": "GRW3", "GroupID": "B", "LV": 2}, {"ID": "GRW1", "GroupID": "A", "LV": 1},
                            {"ID": "GRW1", "GroupID": "B", "LV": 1}])"},
                       {"SKL", R"("Skills": [{"ID": "SKL12"}, {"ID": "SKL21"}, {"ID": "SKL11"}])"},
                       {"SPD", R"("ShopItemDetails": [{"ID": "SPD1", "ItemIDA": "first", "ItemIDAS": "last"}])"},
                       {"RBS", R"("RouletteBingoSheets": [{"ID": "RBS703"}, {"ID": "RBS712"}])"},
                       {"RLT", R"("RouletteTables": [
                            {"ID": "RLT1", "PositionNo": 8}, {"ID": "RLT2", "PositionNo": 3},
                            {"ID": "RLT1", "PositionNo": 2}])"}});

    const auto& growth = small.tables.Get<GrowthCatalogue>();
    const auto group = growth.GetGroup("B");
    ASSERT_EQ(group.size(), 2u);
    // A group keeps the order of the text: LV 2 was written first and isn't sorted behind LV 1.
    EXPECT_EQ(group[0].LV, 2);
    // Two rows share this ID, and Find answers with the first.
    EXPECT_EQ(growth.Groups.Find("GRW1")->GroupID, "A");
    EXPECT_TRUE(growth.GetGroup("C").empty());

    // Skills have no column for their group; it is the beginning of the ID. SKL12 and SKL11 fit
    // SKL1, SKL21 doesn't, and the order of the text stays.
    const auto levels = small.tables.Get<SkillCatalogue>().GetMastersByGroupID("SKL1");
    ASSERT_EQ(levels.size(), 2u);
    EXPECT_EQ(levels[0]->ID, "SKL12");
    EXPECT_TRUE(small.tables.Get<SkillCatalogue>().GetMastersByGroupID("").empty());

    // The columns are lettered as in a spreadsheet and counted from 0: A to Z are 0 to 25, AA is
    // 26, and AS is 26 + 18 = 44.
    EXPECT_EQ(small.tables.Get<ShopItemDetailCatalogue>().GetMaster("SPD1")->Contents[44].ItemID, "last");

    const auto& sheets = small.tables.Get<RouletteBingoSheetCatalogue>();
    // The ID of a sheet is made of the bingo's number and the sheet's in two digits: 7 and 3 give
    // RBS703, 7 and 12 give RBS712.
    EXPECT_EQ(sheets.GetSheetByRouletteBingoIDAndSheetNo("RLB7", 3)->ID, "RBS703");
    EXPECT_EQ(sheets.GetSheetByRouletteBingoIDAndSheetNo("RLB7", 12)->ID, "RBS712");
    const auto positions = small.tables.Get<RouletteTableCatalogue>().GetTablesById("RLT1");
    ASSERT_EQ(positions.size(), 2u);
    // Unlike the groups above, these are sorted: position 8 was written before 2.
    EXPECT_EQ(positions[0]->PositionNo, 2);
}

TEST(BossCycle, OpensQuestsByWeekDayAndHour)
{
    // Each row is one week's Sunday evening, or the Monday morning of the second week.
    SmallTables small({{"BCQ", R"("BossCycleQuests": [
        {"ID": "BCQ1", "Group": 1, "DayOfWeek": 0, "StartHour": 2, "QuestID": "first"},
        {"ID": "BCQ2", "Group": 2, "DayOfWeek": 0, "StartHour": 2, "QuestID": "second"},
        {"ID": "BCQ3", "Group": 2, "DayOfWeek": 1, "StartHour": 0, "QuestID": "monday"}])"}});
    const auto& cycle = small.tables.Get<BossCycleQuest>();

    // A time, the quest open then, and its end. A day begins at four and has parts of eight hours,
    // which StartHour counts: 2 means 4 + 2 * 8 = 20 o'clock, open until four the next morning.
    const std::tuple<DateTime, const char*, DateTime> cases[] = {
        {{2023, 7, 30, 19, 59, 59}, "", {}},
        {{2023, 7, 30, 20, 0, 0}, "first", {2023, 7, 31, 4, 0, 0}},
        {{2023, 7, 31, 3, 59, 59}, "first", {2023, 7, 31, 4, 0, 0}},  // still Sunday's
        {{2023, 8, 6, 22, 0, 0}, "second", {2023, 8, 7, 4, 0, 0}},
        {{2023, 8, 7, 4, 0, 0}, "monday", {2023, 8, 7, 12, 0, 0}},
        {{2023, 8, 13, 21, 0, 0}, "first", {2023, 8, 14, 4, 0, 0}},  // the cycle starts over
    };
    for (const auto& [time, quest, end] : cases) {
        const auto open = cycle.GetIsInRangeDateTime(time);
        EXPECT_EQ(open.empty() ? "" : open[0]->QuestID, quest) << time.ToString();
        if (!open.empty()) EXPECT_EQ(open[0]->GetEndDateTime(time), end) << time.ToString();
    }
    // The week changes on Sunday at four as well, so a second earlier it is still the first.
    EXPECT_EQ(cycle.GetBossCycleQuestWeek({2023, 8, 6, 3, 59, 59}), 1);
    EXPECT_EQ(cycle.GetBossCycleQuestWeek({2023, 8, 6, 4, 0, 0}), 2);
    EXPECT_EQ(cycle.GetIsInRangeDay({2023, 8, 7}).size(), 1u);

    // Without rows there are no groups to count the weeks by; the answer must be an empty list.
    SmallTables none({});
    EXPECT_TRUE(none.tables.Get<BossCycleQuest>().GetIsInRangeDateTime({2023, 7, 30, 20, 0, 0}).empty());
}
