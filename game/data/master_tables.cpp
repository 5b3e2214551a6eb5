#include "game/data/master_tables.h"

#include <algorithm>

#include "engine/core/exception.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "game/data/tables/character_tables.h"
#include "game/data/tables/enemy_tables.h"
#include "game/data/tables/event_tables.h"
#include "game/data/tables/gacha_tables.h"
#include "game/data/tables/growth_board_tables.h"
#include "game/data/tables/growth_tables.h"
#include "game/data/tables/home_tables.h"
#include "game/data/tables/item_tables.h"
#include "game/data/tables/mission_tables.h"
#include "game/data/tables/pass_tables.h"
#include "game/data/tables/quest_tables.h"
#include "game/data/tables/roulette_tables.h"
#include "game/data/tables/shop_tables.h"
#include "game/data/tables/skill_tables.h"
#include "game/data/tables/stage_tables.h"
#include "game/data/tables/tower_tables.h"
#include "game/data/tables/tutorial_tables.h"

namespace Orvane {

using namespace Models;

namespace {

// The column that a problem's path ends in: ".Quests[3].Cost" names Cost.
std::string_view Column(std::string_view path) { return path.substr(path.find_last_of('.') + 1); }

std::string RowName(const engine::Type& row, const void* value, int place)
{
    const auto* id = row.fields().Find("ID");
    if (id && id->type().kind == Kind::String) {
        const auto& text = *static_cast<const std::string*>(id->In(value));
        if (!text.empty()) return text;
    }
    return "row " + std::to_string(place + 1);
}

// Tells the log what is wrong, and the places of the rows that can't be used.
std::vector<int> FaultyRows(std::string_view table, const std::vector<JsonProblem>& problems, const engine::Type& list,
                            void* rows)
{
    std::vector<int> faulty;
    for (const auto& problem : problems) {
        if (problem.item < 0) throw FormatException(std::string(table) + problem.path + ": " + problem.message);
        const auto& row = list.element();
        const auto* field = row.fields().Find(Column(problem.path));
        const bool hasFallback = field && field->type().kind == Kind::Enum;
        if (!hasFallback && (faulty.empty() || faulty.back() != problem.item)) faulty.push_back(problem.item);
        LogWarning(std::string(table) + ", " + RowName(row, list.at(rows, problem.item), problem.item) + ", " +
                   std::string(Column(problem.path)) + ": " + problem.message +
                   (hasFallback ? "" : "; the row is left out"));
    }
    return faulty;
}

template<class T, class List>
std::shared_ptr<const Host::RecordObject> ReadRows(std::string_view name, std::string_view text, List T::* rows)
{
    const auto table = std::make_shared<T>();
    std::vector<JsonProblem> problems;
    ReadJson(text, name, TypeOf<T>(), table.get(), &problems);
    auto& list = (*table).*rows;
    const auto faulty = FaultyRows(name, problems, TypeOf<List>(), &list);
    for (auto place = faulty.rbegin(); place != faulty.rend(); ++place) list.erase(list.begin() + *place);
    list.Arrange();
    return table;
}

template<class T, class List> T TableOf(List T::*);

template<auto RowsOfTable> MasterTable Table(std::string_view name)
{
    return {name, TypeOf<decltype(TableOf(RowsOfTable))>,
            [](std::string_view name, std::string_view text) { return ReadRows(name, text, RowsOfTable); }};
}

}

const std::vector<MasterTable>& AllMasterTables()
{
    static const std::vector<MasterTable> all = {
        Table<&BossBattleChallengeCatalogue::BossBattleChallenges>("BBCCatalogue"),
        Table<&BossBattleEventCatalogue::BossBattleEvents>("BBECatalogue"),
        Table<&BossCycleQuest::BossCycleQuests>("BCQCatalogue"),
        Table<&BossEnemyCatalogue::BossEnemies>("BENCatalogue"),
        Table<&BlockCatalogue::Blocks>("BLKCatalogue"),
        Table<&BingoTableCatalogue::BingoTables>("BNTCatalogue"),
        Table<&CharacterGrowthBoardCatalogue::CharacterGrowthBoards>("CGBCatalogue"),
        Table<&CharacterGrowthBoardMaterial::Conditions>("CGMCatalogue"),
        Table<&CharacterGrowthBoardRewardCatalogue::CharacterGrowthBoardRewards>("CGRCatalogue"),
        Table<&ChallengeEventCatalogue::ChallengeEvents>("CHECatalogue"),
        Table<&CharacterCatalogue::Characters>("CHRCatalogue"),
        Table<&CharacterVoiceCatalogue::Masters>("CHVCatalogue"),
        Table<&EnemyCatalogue::Enemies>("EMYCatalogue"),
        Table<&EnemySkillCatalogue::EnemySkills>("ESKCatalogue"),
        Table<&EnemySkillPatternCatalogue::EnemySkillPatterns>("ESPCatalogue"),
        Table<&EventMasterCatalogue::DataList>("EVNCatalogue"),
        Table<&GachaCatalogue::Gachas>("GAHCatalogue"),
        Table<&GachaTableCatalogue::GachaTables>("GATCatalogue"),
        Table<&GrowthItemGroupCatalogue::Groups>("GIGCatalogue"),
        Table<&GrowthPlayerGroupCatalogue::GrowthPlayerGroups>("GPGCatalogue"),
        Table<&GrowthCatalogue::Groups>("GRWCatalogue"),
        Table<&HomeBannerCatalogue::HomeBanners>("HBNCatalogue"),
        Table<&InGameTutorial::InGameTutorials>("IGTCatalogue"),
        Table<&ItemMasterCatalogue::Items>("ITMCatalogue"),
        Table<&LoginAnnounceCatalogue::LoginAnnounces>("LANCatalogue"),
        Table<&LoginBonusRewardCatalogue::LoginBonusRewards>("LBRCatalogue"),
        Table<&LoginBonusCatalogue::LoginBonuses>("LGBCatalogue"),
        Table<&MissionMasterCatalogue::Missions>("MISCatalogue"),
        Table<&MultiBonusCatalogue::MultiBonuses>("MLBCatalogue"),
        Table<&MissionRewardCatalogue::MissionRewards>("MRDCatalogue"),
        Table<&MissionCategoryCatalogue::MissionCategories>("MSCCatalogue"),
        Table<&PurchaseProductCatalogue::PurchaseProducts>("PDTCatalogue"),
        Table<&QuestCategoryCatalogue::QuestCategories>("QCTCatalogue"),
        Table<&QuestMissionCatalogue::Missions>("QMICatalogue"),
        Table<&QuestRewardDetailMasterCatalogue::QuestRewardDetails>("QRDCatalogue"),
        Table<&QuestRewardCatalogue::QuestRewards>("QRWCatalogue"),
        Table<&QuestMasterCatalogue::Quests>("QSTCatalogue"),
        Table<&RouletteBingoSheetCatalogue::RouletteBingoSheets>("RBSCatalogue"),
        Table<&RouletteBingoCatalogue::RouletteBingos>("RLBCatalogue"),
        Table<&RouletteTableCatalogue::RouletteTables>("RLTCatalogue"),
        Table<&ScoreCatalogue::Scores>("SCRCatalogue"),
        Table<&SectionCatalogue::Sections>("SCTCatalogue"),
        Table<&SeasonPassDetailCatalogue::SeasonPassDetails>("SEDCatalogue"),
        Table<&SeasonPassMasterCatalogue::SeasonPasses>("SEPCatalogue"),
        Table<&ShopMasterCatalogue::Shops>("SHPCatalogue"),
        Table<&SkillCatalogue::Skills>("SKLCatalogue"),
        Table<&ShopItemCostCatalogue::ShopItemCosts>("SPCCatalogue"),
        Table<&ShopItemDetailCatalogue::ShopItemDetails>("SPDCatalogue"),
        Table<&ShopItemCatalogue::ShopItems>("SPTCatalogue"),
        Table<&StageCatalogue::Stages>("STGCatalogue"),
        Table<&TreasureHunterEventCatalogue::TreasureHunterEvents>("THECatalogue"),
        Table<&TreasureHunterMissionCatalogue::TreasureHunterMissions>("THMCatalogue"),
        Table<&TipsCatalogue::Tips>("TIPCatalogue"),
        Table<&TowerFloorCatalogue::Floors>("TWFCatalogue"),
        Table<&TowerGroupCatalogue::Events>("TWGCatalogue"),
        Table<&TowerCatalogue::Towers>("TWRCatalogue"),
        Table<&HomeStage::HomeStages>("HomeStage"),
    };
    return all;
}

const MasterTable* FindMasterTable(std::string_view name)
{
    const auto& all = AllMasterTables();
    const auto found = std::find_if(all.begin(), all.end(), [&](const auto& table) { return table.Name == name; });
    return found == all.end() ? nullptr : &*found;
}

void MasterTables::Read(std::string_view name, std::string_view text)
{
    const auto* table = FindMasterTable(name);
    if (!table) throw KeyNotFoundException("there is no table " + std::string(name));
    Put(table->Read(name, text), *table->Type().info);
}

void MasterTables::Put(std::shared_ptr<const Host::RecordObject> table, const std::type_info& type)
{
    _tables[type] = std::move(table);
}

const Host::RecordObject& MasterTables::Get(const std::type_info& type) const
{
    const auto found = _tables.find(type);
    if (found == _tables.end()) throw KeyNotFoundException(TypeName(type) + " was not loaded");
    return *found->second;
}

}
