/*
 * Runs CheckContent over whole folders and compares the texts of the faults that come back. Three
 * kinds of folders serve: the game's own content, which must have none; tiny ones written here,
 * with wrong rows beside right ones; and the game's content with a few words changed. Small
 * folders lack much that a game needs, so several tests sift the faults or ask just for the one
 * they are about. Faults is the way through which all of them go.
 */
#include "tools/content_check/content_check.h"

#include <gmock/gmock.h>

#include <cstring>

#include "tests/support/changed_content.h"
#include "tests/support/temporary_folder.h"

using namespace Orvane;
using testing::AllOf;
using testing::Contains;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;
using testing::UnorderedElementsAre;

namespace {

// Keeps the order in which CheckContent reports, on which no test relies: they look for single
// texts or compare without order.
std::vector<std::string> Faults(const std::string& folder)
{
    std::vector<std::string> texts;
    for (const auto& fault : CheckContent(folder)) texts.push_back(fault.Text());
    return texts;
}

}

// The path is relative, so the tests have to be started in the folder that holds "content". As the
// texts are matched, a failure prints the faults themselves.
TEST(ContentCheck, FindsNoFaultInTheGame) { EXPECT_THAT(Faults("content"), testing::IsEmpty()); }

// The list below must match completely: a fault that is missing fails the test, and so does one
// too many. A new rule that these rows break therefore needs its line there, and a new row must
// not break others by accident.
TEST(ContentCheck, FindsEveryFaultWhereItIs)
{
    // Right rows stand beside wrong ones to mark the border of a rule. "ITM1," counts as two
    // items, so the amounts "1,0" fit and the single weight "100" doesn't. QRD1 weighs 0 + 0 and
    // is told, QRD2 weighs 0 + 1 and isn't. In GRW1 the EXP goes 0, 90, 90, so just GRW13 is
    // wrong, and GRW21 between them belongs to another group. EVN2 ends one second before EVN3#
    // starts, so the tower has a next season; after EVN3# there is none.
    const std::pair<const char*, const char*> tables[] = {
        {"BENCatalogue", R"({"BossEnemies": [{"ID": "BEN1", "ShieldCount": 5}]})"},
        {"BLKCatalogue", R"({"Blocks": [{"ID": "BLK1", "Ratio": 0, "Template": "road"}]})"},
        {"CGMCatalogue", R"({"Conditions": [{"ID": "CGM1", "MaterialId1": "ITM1", "MaterialId3": "ITM1"}]})"},
        {"EMYCatalogue", R"({"Enemies": [
            {"ID": "EMY8000001", "DropItemIDs": "ITM1,", "DropItemValues": "1,0", "DropItemWeights": "100"},
            {"ID": "EMY7000001", "DropItemIDs": "ITM1,ITM1", "DropItemValues": "1", "DropItemWeights": "0,0"}]})"},
        {"ESKCatalogue", R"({"EnemySkills": [
            {"ID": "ESK1", "EffectTypeA": "Event_Damage_Normal", "EffectTypeB": "State_BadStatus"},
            {"ID": "ESK2", "EffectTypeA": "State_BadStatus", "EffectTypeB": "Event_Damage_Normal"}]})"},
        {"EVNCatalogue", R"({"DataList": [{"ID": "EVN1", "EventType": "Challenge", "EventID": "CHE1",
            "StartDate": "2024-05-01 00:00:00", "AchievableEndDate": "soon", "EndDate": "2024-04-01 00:00:00"},
            {"ID": "EVN2", "EventType": "TrialTower", "EventID": "TWG1", "EndDate": "2024-05-31 23:59:59"},
            {"ID": "EVN3#", "EventType": "TrialTower", "EventID": "TWG1",
            "StartDate": "2024-06-01 00:00:00", "EndDate": "2025-06-01 00:00:00"}]})"},
        {"GRWCatalogue",
         R"({"Groups": [{"ID": "GRW11", "GroupID": "GRW1", "EXP": 0}, {"ID": "GRW21", "GroupID": "GRW2"},
            {"ID": "GRW12", "GroupID": "GRW1", "EXP": 90}, {"ID": "GRW13", "GroupID": "GRW1", "EXP": 90}]})"},
        {"ITMCatalogue", R"({"Items": [{"ID": "ITM1", "ItemType": "GachaTicket", "Asset": "there"},
            {"ID": "ITM2", "ItemType": "Cake", "Asset": "ITM2_icon"}, {"ID": "ITM2", "Colour": "red"}]})"},
        {"MRDCatalogue", R"({"MissionRewards": [{"ID": "MRD1", "ItemType1": "MaterialItem", "ItemID1": "ITM1",
            "ItemType2": "Character", "ItemID2": "CHR1", "ItemType3": "G", "ItemCount3": 5}]})"},
        {"PDTCatalogue", R"({"PurchaseProducts": [{"ID": "PDT1", "ProductID": "orb60", "Price": 160}]})"},
        {"QRDCatalogue", R"({"QuestRewardDetails": [{"ID": "QRD1", "Weight": 0}, {"ID": "QRD1", "Weight": 0},
            {"ID": "QRD2", "Weight": 0}, {"ID": "QRD2", "Weight": 1}]})"},
        {"QSTCatalogue", R"({"Quests": [{"ID": "QST1", "StageID": "STG1", "ReleaseConditionQuestID": "QST2"},
            {"ID": "QST2", "StageID": "STG1", "ReleaseConditionQuestID": "QST1", "FirstTimeRewardID": "None"},
            {"ID": "QST3", "ReleaseConditionQuestID": "QST1", "Enemy": "EMY7000001,EMY1"}]})"},
        {"SCTCatalogue", R"({"Sections": [{"ID": "SCT1", "LotteryType": "Weighted", "BlockIDs": "BLK1"},
            {"ID": "SCT3", "Conditions": "DefeatBoss", "Value01": "EMY7000001", "BlockIDs": "BLK1"}]})"},
        {"SPCCatalogue", R"({"ShopItemCosts": [{"ID": "SPC1", "Index": 1, "CostItemTypeA": "Money",
            "CostItemIDA": "orb60", "CostItemCountA": 120}]})"},
        {"STGCatalogue", R"({"Stages": [{"ID": "STG1", "Environment": "nowhere", "SectionIDs": "SCT1,SCT2"}]})"},
        {"TIPCatalogue", R"({"Hints": [{"ID": "TIP1"}]})"},
        {"TWGCatalogue", R"({"Events": [{"ID": "TWG1", "EventID": "EVN2"}]})"},
        {"TWRCatalogue", "{"},
    };
    const TemporaryFolder content;
    engine::CreateFolder(content.path + "/tables");
    engine::CreateFolder(content.path + "/pictures");
    // Empty files will do: ITM1 names "there" as its Asset and gets no fault, while ITM2 asks for
    // ITM2_icon, which isn't written.
    engine::WriteFile(content.path + "/pictures/there.svg", "");
    engine::WriteFile(content.path + "/pictures/enemy_icon_7000001.png", "");
    for (const auto& [name, text] : tables) engine::WriteFile(content.path + "/tables/" + name + ".asset.json", text);
    auto faults = Faults(content.path);
    // Shortens "tables/BENCatalogue.asset.json, BEN1" to "BEN, BEN1": "tables/" has 7 letters, the
    // next 3 name the table, and the rest begins 5 letters after the start of the first ".json".
    // Later ones, as in "road.template.json", stay.
    for (auto& text : faults) text = text.substr(7, 3) + text.substr(text.find(".json") + 5);

    // The tables lean on each other, so a change in one can move faults in another. MRD1 is wrong
    // because ITM1 is a GachaTicket, and SPC1 because it asks 120 where orb60 costs 160 in PDT.
    // BLK1 has the Ratio 0, which harms SCT1 with its weighted lottery but not SCT3. QST1 and QST2
    // release each other and are both told, while QST3, which merely hangs on that ring, isn't
    // told for it. The broken TWR doesn't keep the other tables from being checked; the parser's
    // further words are left open.
    EXPECT_THAT(
        faults,
        UnorderedElementsAre(
            "BEN, BEN1, ShieldCount: each shield needs one of the four lanes",
            "BLK, BLK1, Template: there is no templates/road.template.json",
            "CGM, CGM1, MaterialId3: ITM1 is there twice",
            "EMY, EMY7000001, DropItemValues: needs one amount for each item",
            "EMY, EMY7000001, DropItemWeights: the weights have no positive total",
            "EMY, EMY8000001, DropItemWeights: needs one weight for each item",
            "ESK, ESK1, EffectTypeB: never lands behind the damage: a status comes first",
            R"(EVN, EVN1, AchievableEndDate: "soon" is no date)", "EVN, EVN1, EndDate: lies before the start",
            R"(EVN, EVN1, EventID: there is no "CHE1" in CHE)",
            "EVN, EVN3#, EndDate: it comes back every year, and isn't over by then",
            "EVN, EVN3#, EndDate: no other season begins then, and the tower stays closed",
            "GRW, GRW13, EXP: must be more than in the row before",
            "ITM, ITM2, Asset: there is no pictures/ITM2_icon.png or .svg",
            "ITM, ITM2, Colour: there is no such column", "ITM, ITM2, ID: is there twice",
            "ITM, ITM2, ItemType: expected a member of Orvane::ItemType",
            "MRD, MRD1, ItemID1: ITM1 is a GachaTicket, not a MaterialItem",
            R"(MRD, MRD1, ItemID2: there is no "CHR1" in CHR)", "QRD, QRD1, Weight: the weights have no positive total",
            "QST, QST1, ReleaseConditionQuestID: leads back to itself",
            "QST, QST2, ReleaseConditionQuestID: leads back to itself",
            R"(QST, QST3, Enemy: there is no "EMY1" in EMY)", "QST, QST3, StageID: is missing",
            "SCT, SCT1, BlockIDs: the weights of the blocks have no positive total",
            "SCT, SCT3, Value01: no block brings EMY7000001, so the fight has no end",
            "SPC, SPC1, CostItemCountA: the store asks for 160 yen",
            "STG, STG1, Environment: there is no settings/nowhere.asset.json",
            "STG, STG1, SectionIDs: the journey has no end: no block has a door",
            R"(STG, STG1, SectionIDs: there is no "SCT2" in SCT)", "TIP: the list of the rows has another name",
            "TWG, TWG1, ID: there is no pictures/event_info_TWG1.png or .svg",
            StartsWith("TWR: TWRCatalogue: parse error at line 1")));
}

// A settings file may name pictures inside a list, two levels deep, and each entry is checked by
// itself: of the two in "Flies" one exists and one doesn't.
TEST(ContentCheck, WhatSettingsDrawIsThere)
{
    const TemporaryFolder content;
    // No "/pictures" is made beforehand, so this relies on CreateFolder making the parents too.
    for (const char* folder : {"/tables", "/pictures/run", "/settings/Configurations"})
        engine::CreateFolder(content.path + folder);
    engine::WriteFile(content.path + "/pictures/run/star.svg", "");
    engine::WriteFile(content.path + "/settings/Configurations/RushManners.json",
                      R"({"Usual": {"Flies": ["run/star.svg", "run/towel.svg"]}})");
    const auto faults = Faults(content.path);
    // The whole text has to match here, while the next line forbids even a mention of the picture
    // that exists. Other faults of this nearly empty folder don't matter to either.
    EXPECT_THAT(faults, Contains("settings/Configurations/RushManners.json: there is no pictures/run/towel.svg"));
    EXPECT_THAT(faults, Not(Contains(HasSubstr("star.svg"))));
}

// The last tears that hold anybody, the last enemy that lays traps, and the last journey that comes to a barrier.
TEST(ContentCheck, TellsWhatNobodyMeetsAnyMore)
{
    // Read together with the two lists below by index: in the file, the second text gives way to
    // instead[i], and missed[i] must then be told. The lists have to stay equally long, since just
    // this one bounds the loop. In the third, "BLK1001009,BLK1001023" shrinks to "BLK1001009", so
    // the second block drops out of its section.
    const std::pair<const char*, const char*> losses[] = {
        {"tables/ESKCatalogue.asset.json", "300,10,0,0"},
        {"templates/EMY8005001.template.json", "MountingAttackAction"},
        {"tables/SCTCatalogue.asset.json", "BLK1001009,BLK1001023"}};
    const char* const instead[] = {"300,7,0,0", "SpawnAttackAction", "BLK1001009"};
    const char* const missed[] = {"Bind: no player meets it any more",
                                  "MountingAttackAction: no player meets it any more",
                                  "BLK1001023, ID: no quest's journey comes to it"};
    for (std::size_t i = 0; i < std::size(losses); ++i) {
        const auto& [file, what] = losses[i];
        // A new folder in each round, so that one loss at a time is tested.
        const TemporaryFolder folder;
        // The text comes from the game as it is now. Should the words to be replaced no longer
        // occur there, or the same thing turn up elsewhere in the game, nothing is lost and the
        // expected fault stays away: then choose another loss.
        const auto text = engine::ReadFile(std::string("content/") + file);
        const auto content = ContentWith(folder.path, file, engine::Replace(text, what, instead[i]));
        EXPECT_THAT(Faults(content), Contains(HasSubstr(missed[i])));
    }
}

// The digit behind "CHR" has to agree with the Rarity. Both rows say 3, so CHR2000001 is wrong and
// CHR3000001 is right.
TEST(ContentCheck, ACharactersIdTellsItsRarity)
{
    const TemporaryFolder content;
    engine::CreateFolder(content.path + "/tables");
    engine::WriteFile(content.path + "/tables/CHRCatalogue.asset.json",
                      R"({"Characters": [{"ID": "CHR2000001", "Rarity": 3}, {"ID": "CHR3000001", "Rarity": 3}]})");
    const auto faults = Faults(content.path);
    // Shared by both expectations and joined with the id by AllOf, so that the two must occur in
    // the same text. CHR3000001 may well have other faults here, as its row has just two columns.
    const auto isIt = HasSubstr("Rarity: is not what the id says");
    EXPECT_THAT(faults, Contains(AllOf(isIt, HasSubstr("CHR2000001"))));
    EXPECT_THAT(faults, Not(Contains(AllOf(isIt, HasSubstr("CHR3000001")))));
}

// Compares the enemies that a quest lists with those that the spawners of its blocks bring, and
// expects a fault in either direction.
TEST(ContentCheck, AQuestNamesWhoCanStandOnItsCourse)
{
    // The way goes from QST1 over STG1, SCT1 and BLK1 to the template "road", whose spawners bring
    // EMY1, EMY2 and EMY3. The quest names EMY1 and EMY4. EMY1 is in both and fits; EMY2 is on the
    // course but not named; EMY4 is named but not on the course. EMY3 isn't named either, yet gets
    // no fault, as it has no Score.
    const std::pair<const char*, const char*> files[] = {
        {"templates/road.template", R"({"name": "road", "components": {"Block": {}}, "children": [
            {"name": "Cloud", "components": {"Spawner": {"objectID": "EMY1"}}},
            {"name": "Crow", "components": {"Spawner": {"objectID": "EMY2"}}},
            {"name": "Plank", "components": {"Spawner": {"objectID": "EMY3"}}}]})"},
        {"tables/EMYCatalogue.asset", R"({"Enemies": [
            {"ID": "EMY1", "Score": 100}, {"ID": "EMY2", "Score": 100}, {"ID": "EMY3"}, {"ID": "EMY4", "Score": 100}]})"},
        {"tables/BLKCatalogue.asset", R"({"Blocks": [{"ID": "BLK1", "Ratio": 1, "Template": "road"}]})"},
        {"tables/SCTCatalogue.asset", R"({"Sections": [{"ID": "SCT1", "BlockIDs": "BLK1"}]})"},
        {"tables/STGCatalogue.asset", R"({"Stages": [{"ID": "STG1", "SectionIDs": "SCT1"}]})"},
        {"tables/QSTCatalogue.asset", R"({"Quests": [{"ID": "QST1", "StageID": "STG1", "Enemy": "EMY1,EMY4"}]})"},
    };
    const TemporaryFolder content;
    for (const char* folder : {"/templates", "/tables"}) engine::CreateFolder(content.path + folder);
    for (const auto& [name, text] : files) engine::WriteFile(content.path + "/" + name + ".json", text);
    auto faults = Faults(content.path);
    // Keeps just what is said about the Enemy column of QST1; these short tables may lack other
    // things.
    std::erase_if(faults, [](const auto& text) { return text.find("QST1, Enemy") == text.npos; });
    EXPECT_THAT(faults, UnorderedElementsAre(HasSubstr("EMY2 is on the course, too"),
                                             HasSubstr("EMY4 is nowhere on the course")));
}

// Four slips that leave a template readable but something in it without effect; each lies next to
// a neighbour that is right where the rule needs a border.
TEST(ContentCheck, TellsOfNamesThatNearlyMatchOfASecondDialogAMissingLookAndASilentSound)
{
    // "TitleButtn" lacks one letter and is told, "FAQButton" fits. Home holds the template Delete
    // twice, so MenuEntries can't tell which dialog is meant. The Kind "sand" of a Verge stands
    // for a file in settings/Verges. Steam has a ParticleSFXPlayer without particles of its own
    // and is told, although its child Heard has some: they count for the object that holds them,
    // not for its parent.
    const std::pair<const char*, const char*> files[] = {
        {"templates/Menu", R"({"name": "Menu", "components": {"MenuEntries": {}}, "children": [
            {"name": "TitleButtn", "button": ""}, {"name": "FAQButton", "button": ""}]})"},
        {"templates/Delete", R"({"name": "Delete", "components": {"DeleteAccountDialog": {}}})"},
        {"scenes/Home", R"({"templates": ["Menu", "Delete", "Delete"]})"},
        {"templates/Road",
         R"({"name": "Road", "children": [{"name": "Side", "components": {"Verge": {"Kind": "sand"}}}]})"},
        {"templates/Steam", R"({"name": "Steam", "components": {"ParticleSFXPlayer": {}}, "children": [
            {"name": "Heard", "components": {"ParticleSFXPlayer": {}, "ParticleSystem": {}}}]})"},
    };
    const TemporaryFolder content;
    for (const char* folder : {"/templates", "/scenes"}) engine::CreateFolder(content.path + folder);
    for (const auto& [name, text] : files) engine::WriteFile(content.path + "/" + name + ".json", text);
    auto faults = Faults(content.path);
    // Drops what is said of Delete itself and of files outside templates/, so that the list below
    // holds the four slips and no more.
    std::erase_if(faults, [](const auto& text) {
        return text.starts_with("templates/Delete") || !text.starts_with("templates/");
    });
    EXPECT_THAT(faults,
                UnorderedElementsAre(
                    "templates/Road, Verge.Kind: there is no settings/Verges/sand.json",
                    "templates/Steam, Steam, Orvane::ParticleSFXPlayer.Particles: it is silent without particles",
                    R"(templates/Menu, Menu, Orvane::MenuEntries.TitleButton: "TitleButtn" has another name)",
                    "templates/Menu, Menu, Orvane::MenuEntries.DeleteAccountDialog: the scene Home has 2 of them, "
                    "so it gets none"));
}

// Follows names both ways: a sound or menu that is called must exist, and one that exists must be
// called, be it from a template, a setting or the C++ sources.
TEST(ContentCheck, FindsSoundsAndMenusThatNobodyHasOrCalls)
{
    // "se_tap se_tip" is one entry with two names, and the call of se_tip is enough for it. The
    // line "end" is shared, so voice_1_end exists, but there is no speaker 2 for voice_2_end. In
    // the sources, "se_step_" + side counts as playing se_step_left, whereas neither "se_lo" nor
    // "se_" in the list for Load rescues se_lost. Attic is in the scene Home, but no entrance
    // names it, while "Mial" is named and isn't there.
    const std::pair<const char*, const char*> files[] = {
        {"content/scenes/Home.json", R"({"templates": ["Top", "Mail", "Attic"]})"},
        {"content/templates/Mail.json", R"({"name": "Menu_Mail"})"},
        {"content/templates/Attic.json", R"({"name": "Menu_Attic"})"},
        {"content/templates/Top.json", R"({"name": "Menu_Home", "children": [
            {"name": "A", "components": {"MenuEntrance": {"Menu": "Mail"}}},
            {"name": "B", "components": {"MenuEntrance": {"Menu": "Mial"}}}]})"},
        {"content/sounds/menu.json",
         R"({"sounds": {"se_tap se_tip": {}, "se_step_left": {}, "se_lost": {}}, "lines": {"end": []},
            "speakers": {"1": {"lines": {"start": []}}}})"},
        {"content/settings/Calls.json",
         R"({"All": ["se_tip", "se_top", "voice_1_start", "voice_1_end", "voice_2_end"]})"},
        {"game/home.cpp", R"(Open("Mail"); Open("Fortune"); {SceneType::Shop, "Shop"}
            SceneTransitionController::Transition("Home"); SceneTransitionController::Transition("Hom");
            BackTransitionTo("Home"); Load({"se_lo", "se_"}); Play("se_step_" + side);)"},
    };
    const TemporaryFolder folder;
    for (const auto& [name, text] : files) {
        const std::filesystem::path file = folder.path + "/" + name;
        // The files lie in several folders, and each folder has to exist before the file is
        // written.
        engine::CreateFolder(file.parent_path());
        engine::WriteFile(file, text);
    }
    // Just the content folder is handed over, yet faults of game/home.cpp are expected: the
    // sources are found beside it, so both must have the same parent.
    EXPECT_THAT(
        Faults(folder.path + "/content"),
        UnorderedElementsAre("sounds, se_lost: nobody plays it", "scenes/Home.json, Attic: no button opens it",
                             "settings/Calls.json, All: there is no sound se_top",
                             "settings/Calls.json, All: there is no sound voice_2_end",
                             R"(templates/Top.json, MenuEntrance.Menu: the scene Home has no "Menu_Mial")",
                             R"(game/home.cpp: there is no menu "Fortune")",
                             R"(game/home.cpp: there is no menu "Shop")", R"(game/home.cpp: there is no scene "Hom")"));
}

// Mistakes that leave the tables well formed, but by which an action, a pattern or a trigger would
// drop out of a fight.
TEST(ContentCheck, FindsWhatAFightWouldLeaveOut)
{
    // In each row: the table, the words as they stand in the game, what they become, and a piece
    // of the fault that must follow.
    const struct {
        const char *table, *right, *wrong, *told;
    } slips[] = {
        {"ESK", R"("SkillTemplateName": "Special")", R"("SkillTemplateName": "Spezial")", "has no action \"Spezial\""},
        {"ESP", "近距離ループ通常", "近距離ループ普通", "近距離ループ普通"},
        {"EMY", R"("SkillPatterns": "ESP1100001,ESP1100003,ESP1100002")", R"("SkillPatterns": "")",
         "a boss without a pattern"},
        {"SKL", R"("TriggerRateA": 10000)", R"("TriggerRateA": 0)", "TriggerRateA: is 0"},
    };
    const TemporaryFolder folder;
    // A whole copy of the game's content is wanted, not a change; the README that is emptied is no
    // table. All four slips then go into this one copy, as each has a table to itself.
    const auto content = ContentWith(folder.path, "README.md", "");
    for (const auto& slip : slips) {
        const auto file = content + "/tables/" + slip.table + "Catalogue.asset.json";
        auto text = engine::ReadFile(file);
        // Changes the first place where the words occur. If they are gone from the game's table,
        // find gives npos and replace throws std::out_of_range, so an outdated row can't pass
        // unnoticed. strlen counts bytes, as find does, which matters for the Japanese names.
        text.replace(text.find(slip.right), std::strlen(slip.right), slip.wrong);
        // Written through the link, the slip would land in the game's own table. The text has been
        // read before, as the file is gone after this.
        engine::RemoveFile(file);  // a link to the game's own
        engine::WriteFile(file, text);
    }
    const auto faults = Faults(content);
    for (const auto& slip : slips) {
        // Table and message must stand in the same fault, or one slip could vouch for another.
        EXPECT_THAT(faults, Contains(AllOf(HasSubstr(slip.table), HasSubstr(slip.told))));
    }
}
