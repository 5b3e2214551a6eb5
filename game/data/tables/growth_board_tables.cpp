/*
 * Describes the rows of growth board panels, materials and rewards, and turns the fixed material
 * columns of a condition into lists that are easier to use. GetMaterialDict builds on
 * GetMaterials, so both skip the same empty slots.
 */
#include "game/data/tables/growth_board_tables.h"

#include "engine/core/exception.h"
#include "game/data/tables/table.h"

namespace Orvane::Models {

FIELDS(CharacterGrowthBoardCatalogue, BASE(Host::RecordObject), CharacterGrowthBoards)
static const Table<&CharacterGrowthBoardCatalogue::CharacterGrowthBoards> characterGrowthBoards("CGBCatalogue");
FIELDS(PanelDetail, ID, CharacterID, Position, PrePanelID, Label, PanelType, RewardGroupID, ConditionOrb, ConditionLv,
       ConditionCoin, ConditionMaterialsID)

FIELDS(CharacterGrowthBoardMaterial, BASE(Host::RecordObject), Conditions)
static const Table<&CharacterGrowthBoardMaterial::Conditions> conditions("CGMCatalogue");
FIELDS(MaterialCondition, ID, Materials)
FIELDS(MaterialCondition::Material, MaterialId, Value)

FIELDS(CharacterGrowthBoardRewardCatalogue, BASE(Host::RecordObject), CharacterGrowthBoardRewards)
static const Table<&CharacterGrowthBoardRewardCatalogue::CharacterGrowthBoardRewards> characterGrowthBoardRewards(
    "CGRCatalogue");
FIELDS(GrowthBoardReward, ID, RewardGroupID, Type, Value)

std::vector<GrowthConditionMaterial> MaterialCondition::GetMaterials() const
{
    std::vector<GrowthConditionMaterial> materials;
    for (const auto& material : Materials) {
        // An empty slot is skipped and doesn't end the list: with slots 1 and 3 filled, both are
        // returned in that order. A Value of 0 is kept if its slot has an id.
        if (!material.MaterialId.empty()) materials.push_back({material.MaterialId, material.Value});
    }
    return materials;
}

std::map<std::string, int> MaterialCondition::GetMaterialDict() const
{
    std::map<std::string, int> materials;
    for (const auto& [id, count] : GetMaterials()) {
        // emplace leaves an existing entry alone and reports false. Without the check, counts 2
        // and 3 for one id would quietly become 2.
        if (!materials.emplace(id, count).second) throw ArgumentException("twice in one condition: " + id);
    }
    return materials;
}

}
