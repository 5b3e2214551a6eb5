/*
 * Runs small hand-written tables through the import and checks both the linked models and the log.
 * SmallTables takes pairs of a table's short name and its rows as JSON, Import builds the models,
 * and complaints gather in the log member. Models are then found by a row's ID or, for a whole
 * table, by its name with Catalogue added. A faulty row has to cost no more than what depends on
 * it, so the log is checked along with what remains.
 */
#include <gtest/gtest.h>

#include "engine/core/exception.h"
#include "game/data/models/character.h"
#include "game/data/models/enemy.h"
#include "game/data/models/event.h"
#include "game/data/models/gacha.h"
#include "game/data/models/home.h"
#include "game/data/models/mission.h"
#include "game/data/models/quest.h"
#include "game/data/models/score.h"
#include "game/data/server/growth.h"
#include "game/data/skill_effect_types.h"
#include "tests/data/small_tables.h"

using namespace Orvane;
using namespace Orvane::Models;

namespace {

const std::string Always = R"("StartDate": "2024-01-01", "EndDate": "2099-12-31")";

// The columns are pasted as JSON behind a comma, so there has to be at least one. Rows that need
// other dates are written out in full, because Row already puts in StartDate and EndDate.
std::string Row(const std::string& id, const std::string& columns)
{
    return "{\"ID\": \"" + id + "\", " + Always + ", " + columns + "}";
}

}

// In each table the first row names what isn't there, and the second is whole.
TEST(Import, LeavesOutRowsThatNameWhatIsNotThere)
{
    // Rows fail here for different reasons. Most name an ID that isn't there, but CHR8 has a
    // rarity of 4, LGB9 has a gap in its list of rewards, MIS7 has a date that can't be read, and
    // SCR9 has a word among its numbers. SPT9 is faulty only through its cost SPC1, which asks for
    // the unknown ITM9. MIS1 shows that None stands for no reward and is no fault.
    SmallTables small({
        {"ITM", R"("Items": [{"ID": "ITM1", "Name": "Feather", "ItemType": "MaterialItem"}])"},
        {"SKL", R"("Skills": [{"ID": "SKL11", "GrowthItem": "GIG9"}])"},
        {"CHR", R"("Characters": [{"ID": "CHR9", "Rarity": 1, "NormalATK": "SKL9"},
                                  {"ID": "CHR8", "Rarity": 4, "NormalATK": "SKL1"},
                                  {"ID": "CHR1", "Rarity": 1, "NormalATK": "SKL1", "Name": "Bell"}])"},
        {"ESK", R"("EnemySkills": [{"ID": "ESK1"}])"},
        {"ESP", R"("EnemySkillPatterns": [{"ID": "ESP1", "SkillIDs": "ESK9", "Order": "順序通り"},
                                          {"ID": "ESP2", "SkillIDs": "ESK1", "Order": "順序通り"}])"},
        {"EMY", R"("Enemies": [{"ID": "EMY9", "BossEnemyID": "BEN9"}, {"ID": "EMY1", "SkillPatterns": "ESP1,ESP2"}])"},
        {"GAT", R"("GachaTables": [{"ID": "GAT1", "ContentID": "CHR7"}, {"ID": "GAT1", "ContentID": "CHR1"}])"},
        {"GAH", "\"Gachas\": [" + Row("GAH1", R"("RarityRGachaTableID": "GAT1")") + "]"},
        {"LBR", R"("LoginBonusRewards": [{"ID": "LBR1", "ItemType": "G"}])"},
        {"LGB", "\"LoginBonuses\": [" + Row("LGB9", R"("LoginBonusRewardID": "LBR1,,LBR1")") + "," +
                    Row("LGB1", R"("LoginBonusRewardID": "LBR1,LBR1")") + "]"},
        {"QRW", R"("QuestRewards": [{"ID": "QRW1"}])"},
        {"QST", "\"Quests\": [" + Row("QST9", R"("DropRewardID": "QRW9")") + "," +
                    Row("QST8", R"("QuestMissionIDs": "QMI9")") + "," + Row("QST1", R"("DropRewardID": "QRW1")") + "]"},
        {"MIS", "\"Missions\": [" + Row("MIS9", R"("RewardID": "MRD9")") + "," + Row("MIS8", R"("EventID": "EVN7")") +
                    R"(, {"ID": "MIS7", "StartDate": "soon"}, )" + Row("MIS1", R"("RewardID": "None")") + "]"},
        {"SHP", R"("Shops": [{"ID": "SHP1"}])"},
        {"SPC", R"("ShopItemCosts": [{"ID": "SPC1", "Index": 1, "CostItemTypeA": "MaterialItem", "CostItemIDA": "ITM9"},
                                     {"ID": "SPC2"}])"},
        {"SPD", R"("ShopItemDetails": [{"ID": "SPD1"}])"},
        {"SPT", "\"ShopItems\": [" + Row("SPT9", R"("ShopID": "SHP1", "CostID": "SPC1", "ItemGroupID": "SPD1")") + "," +
                    Row("SPT1", R"("ShopID": "SHP1", "CostID": "SPC2", "ItemGroupID": "SPD1")") + "]"},
        {"CHE", R"("ChallengeEvents": [{"ID": "CHE1", "QuestID": "QST1"}])"},
        {"EVN",
         "\"DataList\": [" + Row("EVN9", R"("EventID": "CHE9", "AchievableEndDate": "2099-01-01")") + "," +
             Row("EVN8", R"("EventID": "CHE1", "AchievableEndDate": "2099-01-01", "EventBonusCharaIDs": "CHR7")") +
             "," + Row("EVN1", R"("EventID": "CHE1", "AchievableEndDate": "2099-01-01")") + "]"},
        {"SCR",
         R"("Scores": [{"ID": "SCR9", "DifficultyRate": "100,much"}, {"ID": "SCR1", "DifficultyRate": "100,120"}])"},
    });

    const auto models = small.Import();

    // SKL11 is reported for its unknown growth item, yet the character that uses it is still
    // imported.
    EXPECT_TRUE(models.Find<Character>("CHR1"));
    EXPECT_FALSE(models.Find<Character>("CHR9") || models.Find<Character>("CHR8"));
    EXPECT_FALSE(models.Find<Enemy>("EMY9"));
    // An enemy outlives a faulty pattern: ESP1 is lost with its unknown skill, and only ESP2 is
    // left.
    EXPECT_EQ(models.Find<Enemy>("EMY1")->SkillPatterns.GetPatterns().size(), 1u);
    const auto gacha = models.Find<Gacha>("GAHCatalogue")->Gachas.Find("GAH1");
    // Both rows of GAT1 belong to one table, so the unknown CHR7 costs its own entry and not the
    // gacha.
    ASSERT_EQ(gacha->RarityRGachaTable.size(), 1u);
    EXPECT_EQ(gacha->RarityRGachaTable[0].CharacterName, "Bell");
    const auto ids = [](const auto& list) {
        std::string text;
        for (const auto& one : list) text += one->ID + " ";
        return text;
    };
    EXPECT_EQ(ids(models.Find<LoginBonus>("LGBCatalogue")->LoginBonuses), "LGB1 ");
    EXPECT_EQ(ids(models.Find<QuestCatalogue>("QSTCatalogue")->Quests), "QST1 ");
    EXPECT_EQ(ids(models.Find<MissionCatalogue>("MISCatalogue")->Missions), "MIS1 ");
    EXPECT_EQ(ids(models.Find<Shop>("SHPCatalogue")->Shops.front()->ShopItems), "SPT1 ");
    EXPECT_EQ(ids(models.Find<EventCatalogue>("EVNCatalogue")->Events), "EVN1 ");
    EXPECT_EQ(models.Find<Score>("SCRCatalogue")->Data.DifficultyRate, (std::vector{100, 120}));

    for (const char* faulty : {"SKL11", "CHR9", "CHR8", "ESP1", "EMY9", "GAT1", "LGB9", "QST9", "QST8", "MIS9", "MIS8",
                               "MIS7", "SPT9", "EVN9", "EVN8", "SCR9"}) {
        // The comma and colon tie the match to the ID at the head of a message, so an ID mentioned
        // further on doesn't count.
        EXPECT_NE(small.log.find(std::string(", ") + faulty + ":"), std::string::npos) << faulty;
    }
    // With the 16 names found above, 16 lines mean that nothing else was reported.
    EXPECT_EQ(std::count(small.log.begin(), small.log.end(), '\n'), 16) << small.log;
}

TEST(Import, GivesCharactersTheSkillLevelsOfTheirRarity)
{
    std::string levels;
    // Makes SKL50 to SKL59 with levels 1 to 10, which the character below names together as SKL5.
    for (int i = 0; i < 10; ++i)
        levels += ", {\"ID\": \"SKL5" + std::to_string(i) + "\", \"LV\": " + std::to_string(i + 1) + "}";
    SmallTables small(
        {{"SKL",
          R"("Skills": [{"ID": "SKL11", "TriggerTypeA": 1, "TriggerTypeC": 9, "TargetTypeB": 7, "EffectValueB": "1,2"})" +
              levels + "]"},
         {"CHR", R"("Characters": [{"ID": "CHR1", "Rarity": 2, "NormalATK": "SKL1", "SkillPassive2": "SKL5",
                                   "SkillEffective1": "SKL5", "VoiceID": "CHV1"}])"},
         {"CHV", R"("Masters": [{"ID": "CHV1", "CharacterTapVoiceNames": "hello,,bye"}])"}});

    const auto character = small.Import().Find<Character>("CHR1");

    // Both slots name SKL5, but at rarity 2 the effective skill gets 5 levels and the passive one
    // all 10.
    EXPECT_EQ(character->effectiveSkillData[0].Skills.size(), 5u);
    EXPECT_EQ(character->SkillPassiveData[1].Skills.size(), 10u);
    EXPECT_TRUE(character->SkillPassiveData[0].Skills.empty());
    // Levels count from 1, so asking for 3 gives the third entry.
    EXPECT_EQ(character->GetSkillData(Server::StrengthenSkillType::Passive2, 3)->LV, 3);
    EXPECT_THROW((void)character->GetSkillData(Server::StrengthenSkillType::Special, 6), IndexOutOfRangeException);
    // The gap between two commas stays as an empty name, which keeps the later names at their
    // positions.
    EXPECT_EQ(character->CharacterVoice->CharacterTapVoiceNames, (std::vector<std::string>{"hello", "", "bye"}));

    const auto& normal = *character->NormalATKSkill;
    // The row fills triggers A and C and leaves out B. The list closes the gap, so the 9 of C is
    // at index 1.
    ASSERT_EQ(normal.Trigger.size(), 2u);
    EXPECT_EQ(normal.Trigger[1].TriggerType, SkillEffectFactory::TriggerType::WhenDealDamage);
    ASSERT_EQ(normal.SkillEffects.size(), 1u);
    EXPECT_EQ(normal.SkillEffects[0].EffectValues.size(), 2u);
    EXPECT_EQ(small.log, "");
}

TEST(Import, ReadsWhatEnemiesDoAndDrop)
{
    SmallTables small({{"ITM", R"("Items": [{"ID": "ITM1"}])"},
                       {"BEN", R"("BossEnemies": [{"ID": "BEN1", "InsanityHPRate": 3000, "NormalInfightStateFrame": 90,
                                   "AttributeTransitions": "火,,水,x"}])"},
                       {"ESK", R"("EnemySkills": [{"ID": "ESK1"}, {"ID": "ESK2"}])"},
                       {"ESP", R"("EnemySkillPatterns": [
                            {"ID": "ESP1", "SkillIDs": "ESK2,ESK1", "Order": "順序通り", "LotteryGroup": "近距離初動通常,遠距離初動通常"},
                            {"ID": "ESP2", "SkillIDs": "ESK1", "Order": "シャッフル", "SkillInterval": 0.5}])"},
                       {"EMY", R"("Enemies": [
                            {"ID": "EMY1", "Attributes": "Tree", "SkillPatterns": "ESP1,ESP9,ESP2", "BossEnemyID": "BEN1",
                             "DropItemIDs": "ITM1,,", "DropItemValues": "2,0,", "DropItemWeights": "70,30,"},
                            {"ID": "EMY2", "DropItemIDs": "ITM1,ITM1", "DropItemValues": "1,1", "DropItemWeights": "1"}])"}});

    const auto models = small.Import();
    const auto boss = models.Find<Enemy>("EMY1");

    using Group = EnemySkillPattern::LotteryGroupType;
    // ESP1 names two lottery groups and ESP2 none. Groups combine as bits: 1 and 16 each find
    // ESP1, and 17, which is both, finds it once and not twice. Group 0 asks for no group in
    // particular and gives both patterns.
    const auto count = [&](int group) { return boss->SkillPatterns.GetPatterns(static_cast<Group>(group)).size(); };
    EXPECT_EQ(count(1), 1u);
    EXPECT_EQ(count(16), 1u);
    EXPECT_EQ(count(17), 1u);
    EXPECT_EQ(count(2), 0u);
    EXPECT_EQ(count(0), 2u);
    ASSERT_EQ(boss->Skills.size(), 2u);
    // Skills are gathered in the order the patterns name them, and ESK1, used by both, is kept
    // once.
    EXPECT_EQ(boss->Skills[0].SkillData->SkillID, "ESK2");
    // Rates are stored in ten-thousandths, 3000 / 10000 = 0.3, and times in frames at 60 a second,
    // 90 / 60 = 1.5.
    EXPECT_FLOAT_EQ(boss->BossInfo->InsanityHPRate, 0.3f);
    EXPECT_FLOAT_EQ(boss->BossInfo->NormalInfightStateTime, 1.5f);
    // The enemy's own attribute comes first, then the boss's transitions. The empty one is
    // skipped, while the unknown x becomes Nothing.
    EXPECT_EQ(boss->GetAttributeSequence(),
              (std::vector{Attributes::Tree, Attributes::Fire, Attributes::Water, Attributes::Nothing}));
    // The empty end of the three lists is cut off, but the second entry stays: it has no item and
    // a weight of 30, a chance to drop nothing.
    ASSERT_EQ(boss->DropItems.size(), 2u);
    EXPECT_EQ(boss->DropItems[1].ItemData, nullptr);
    EXPECT_EQ(boss->DropItems[1].Weight, 30);

    // Two items with only one weight don't match up, so the enemy is kept without drops.
    EXPECT_TRUE(models.Find<Enemy>("EMY2")->DropItems.empty());
    EXPECT_EQ(std::count(small.log.begin(), small.log.end(), '\n'), 2) << small.log;
    EXPECT_NE(small.log.find("ESP9"), std::string::npos);
}

TEST(QuestRewards, AreOfferedInTheirTimeAndEachItemOnce)
{
    SmallTables small(
        {{"QRW", R"("QuestRewards": [
                            {"ID": "QRW1", "DetailGroupID1": "A", "DetailGroupID2": "None", "DetailGroupID4": "B"},
                            {"ID": "QRW2", "DetailGroupID20": "B", "DetailGroupID3": "C"}])"},
         {"QST", "\"Quests\": [" + Row("QST1", R"("DropRewardID": "QRW1", "TreasureBoxRewardID": "QRW2")") + "]"},
         {"QRD", R"("QuestRewardDetails": [
        {"ID": "A", "Name": "always", "ItemType": "G", "Display": true, "StartDate": "None", "EndDate": "None"},
        {"ID": "A", "Name": "hidden", "ItemType": "FreeOrb"},
        {"ID": "A", "Name": "dated", "ItemType": "MaterialItem", "ItemID": "ITM1", "Display": true, "StartDate": "2024-01-02", "EndDate": "2024-01-03"},
        {"ID": "B", "Name": "twin", "ItemType": "MaterialItem", "ItemID": "ITM1", "Display": true},
        {"ID": "B", "Name": "none", "Display": true},
        {"ID": "C", "Name": "endless", "ItemType": "FreeOrb", "Display": true, "StartDate": "2024-01-01", "EndDate": "None"},
        {"ID": "C", "Name": "backwards", "ItemType": "PaidOrb", "Display": true, "StartDate": "2024-01-03", "EndDate": "2024-01-01"}])"}});
    const auto models = small.Import();
    const auto groups = models.Find<QuestCatalogue>("QSTCatalogue")->GetQuest("QST1")->ShowingRewardIds;
    // Groups come from the drop reward and then the treasure box. None and absent columns are
    // skipped, and B, named by both rewards, is listed once.
    EXPECT_EQ(groups, (std::vector<std::string>{"A", "B", "C"}));

    const auto offered = [&](DateTime now) {
        std::string names;
        for (const auto& reward : models.Find<QuestRewardDetailCatalogue>("QRDCatalogue")->GetRewards(groups, now)) {
            names += reward->Name + " ";
        }
        return names;
    };
    // At this time, always has no dates to meet and dated hasn't begun. Left out at each of the
    // four times are hidden, which isn't displayed, none, which has no item type, endless, whose
    // start has no end, and backwards, which ends before it starts.
    EXPECT_EQ(offered({2024, 1, 1, 23, 59, 59}), "always twin ");
    // Once dated is offered, twin is left out, because it gives the same ITM1 and comes later.
    EXPECT_EQ(offered({2024, 1, 2}), "always dated ");
    // Both ends belong to the time: midnight on the 3rd still counts, and one second later twin
    // takes over again.
    EXPECT_EQ(offered({2024, 1, 3}), "always dated ");
    EXPECT_EQ(offered({2024, 1, 3, 0, 0, 1}), "always twin ");
}

TEST(Shop, KnowsWhatATabSells)
{
    // The item's ID is made from the shop's alone, so the two items of SHP5 share the ID SPTSHP5.
    const auto item = [](const std::string& shop, const std::string& cost, const std::string& detail) {
        return Row("SPT" + shop,
                   "\"ShopID\": \"" + shop + "\", \"CostID\": \"" + cost + "\", \"ItemGroupID\": \"" + detail + "\"");
    };
    SmallTables small({
        {"ITM", R"("Items": [{"ID": "ITM1"}])"},
        {"SPC", R"("ShopItemCosts": [{"ID": "money", "Index": 1, "CostItemTypeA": "Money", "CostItemIDA": "product"},
                                     {"ID": "points", "Index": 1, "CostItemTypeA": "LimitPoint", "CostItemIDA": "GAH1"},
                                     {"ID": "item", "Index": 1, "CostItemTypeA": "MaterialItem", "CostItemIDA": "ITM1"},
                                     {"ID": "ticket", "Index": 1, "CostItemTypeA": "GachaTicket", "CostItemIDA": "ITM1"}])"},
        {"SPD", R"("ShopItemDetails": [{"ID": "orbs", "Index": 1, "ItemTypeA": "PaidOrb", "ItemIDA": "product"},
                                       {"ID": "pass", "Index": 1, "ItemTypeA": "PassEventBoost"},
                                       {"ID": "bundle", "Index": 1, "ItemTypeA": "MaterialItem", "ItemIDA": "ITM1"}])"},
        {"SHP", R"("Shops": [{"ID": "SHP1"}, {"ID": "SHP2"}, {"ID": "SHP3"}, {"ID": "SHP11"}, {"ID": "SHP5"}])"},
        {"SPT", "\"ShopItems\": [" + item("SHP1", "money", "orbs") + "," + item("SHP2", "money", "pass") + "," +
                    item("SHP3", "points", "bundle") + "," + item("SHP11", "item", "bundle") + "," +
                    item("SHP5", "money", "bundle") + "," + item("SHP5", "ticket", "bundle") + "]"},
    });

    const auto shop = small.Import().Find<Shop>("SHPCatalogue");

    std::vector<ShopType> types;
    for (const auto& one : shop->ShopCategoryID) types.push_back(one.ShopType);
    // Shop rows hold nothing but an ID here, so the type has to be worked out from that or from
    // the items, and no column can be read for it.
    EXPECT_EQ(types, (std::vector{ShopType::PaidOrb, ShopType::SeasonPass, ShopType::Gacha, ShopType::CharaBurstItem,
                                  ShopType::SeasonPass}));
    EXPECT_TRUE(GetShopItem(GetShopDetail(*shop, "SHP3"), "SPTSHP3").ExistsLimitPointInCost("GAH1"));

    // What is sold as one product of the store begins with that product.
    const auto& bundle = GetShopItem(GetShopDetail(*shop, "SHP5"), "SPTSHP5").ShopItemGroup.Parameters;
    // The detail row names a single item. The entry put before it takes its product ID from the
    // money cost.
    ASSERT_EQ(bundle.size(), 2u);
    EXPECT_EQ(bundle[0].ItemType, ItemType::Bundle);
    EXPECT_EQ(bundle[0].ProductID, "product");
    // The ticket cost brings the only complaint. The limit points naming GAH1 bring none, though
    // there is no gacha table.
    EXPECT_EQ(small.log, "SPCCatalogue, ticket: GachaTicket の パース設定がされていません\n");
}

TEST(Events, BringTheirQuestsMissionsAndCharacters)
{
    std::string missions;
    for (int i = 0; i < 12; ++i) {
        // The numbers run from THM70 to THM711, and each row gives the size of the whole set, 12.
        missions += std::string(i ? ", " : "") + "{\"ID\": \"THM7" + std::to_string(i) + "\", \"MissionsSize\": 12}";
    }
    SmallTables small({
        {"SKL", R"("Skills": [{"ID": "SKL11"}])"},
        {"CHR",
         R"("Characters": [{"ID": "CHR1", "Rarity": 1, "NormalATK": "SKL1"}, {"ID": "CHR2", "Rarity": 1, "NormalATK": "SKL1"}])"},
        {"QST",
         "\"Quests\": [" + Row("QST1", R"("RecommendLevel": 30)") + "," + Row("QST2", R"("RecommendLevel": 10)") + "]"},
        {"THM", "\"TreasureHunterMissions\": [" + missions + "]"},
        {"THE", R"("TreasureHunterEvents": [{"ID": "THE1", "QuestID": "QST1,QST2", "BossMissionIDs": "THM70,"}])"},
        {"EVN",
         R"("DataList": [{"ID": "EVN1", "EventType": "TreasureHunter", "EventID": "THE1", "StartDate": "2024-01-01",
                 "AchievableEndDate": "2024-02-01", "EndDate": "2024-02-08", "EventBonusCharaIDs": "CHR1,,CHR2",
                 "EventBonusEffectValues": "10,0,20,30"}])"},
        {"MRD",
         R"("MissionRewards": [{"ID": "MRD1", "Index": 2, "ItemType1": "PaidOrb", "ItemID1": "x", "ItemType2": "Character",
                 "ItemID2": "CHR9", "ItemType3": "G"}])"},
        {"MIS", "\"Missions\": [" + Row("MIS1", R"("EventID": "EVN1", "RewardID": "MRD1")") + "]"},
    });

    const auto models = small.Import();
    const auto event = models.Find<EventCatalogue>("EVNCatalogue")->Events.Find("EVN1");

    const auto& hunt = event->TreasureHunterEvent;
    ASSERT_EQ(hunt.QuestData.size(), 2u);
    // Quests are sorted by recommended level, so QST2 with 10 comes before QST1 with 30, although
    // the event names them the other way round.
    EXPECT_EQ(hunt.QuestData[0].QuestID, "QST2");
    ASSERT_EQ(hunt.TreasureHunterMissions.size(), 1u);
    // The event names only THM70, and the rest of the set follows by number. Sorted as text, THM79
    // would be last.
    EXPECT_EQ(hunt.TreasureHunterMissions[0].TreasureHunterMission.back().ID, "THM711");
    ASSERT_EQ(event->EventBonusCharacterList.size(), 3u);
    // The gap between CHR1 and CHR2 is kept as an entry without an ID. It holds the place of the
    // value 0, so CHR2 gets 20; the fourth value has no character and causes the message below.
    EXPECT_EQ(event->EventBonusCharacterList[1].ID, "");
    EXPECT_EQ(event->EventBonusCharacterList[2].EventBonusRateText(), "20%");
    EXPECT_NE(small.log.find("数が一致しません"), std::string::npos);

    const auto mission = models.Find<MissionCatalogue>("MISCatalogue")->Missions.Find("MIS1");
    // A mission tied to an event ends with it, here on 2024-02-08, whatever its own row says; Row
    // gave it 2099-12-31.
    EXPECT_EQ(mission->EndDate, event->EndDate);
    // Index tells how many of the numbered columns are read, so the third item is left out.
    ASSERT_EQ(mission->MissionReward->ItemDatas.size(), 2u);
    EXPECT_EQ(mission->MissionReward->ItemDatas[0].Name, "Orb");
    EXPECT_EQ(mission->MissionReward->ItemDatas[0].ItemID, "");
    // The unknown CHR9 leaves the name empty, but the reward keeps its entry.
    EXPECT_EQ(mission->MissionReward->ItemDatas[1].Name, "");
}
