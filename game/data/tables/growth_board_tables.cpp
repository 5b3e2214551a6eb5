#include "game/data/tables/growth_board_tables.h"

#include "engine/core/exception.h"

namespace Orvane::Models {

FIELDS(CharacterGrowthBoardCatalogue, BASE(Host::RecordObject), CharacterGrowthBoards)
FIELDS(CharacterGrowthBoardCatalogue::MasterData, ID, CharacterID, Position, PrePanelID, Label, PanelType,
       RewardGroupID, ConditionOrb, ConditionLv, ConditionCoin, ConditionMaterialsID)

FIELDS(CharacterGrowthBoardMaterial, BASE(Host::RecordObject), Conditions)
FIELDS(MaterialCondition, ID, Materials)
FIELDS(MaterialCondition::Material, MaterialId, Value)

FIELDS(CharacterGrowthBoardRewardCatalogue, BASE(Host::RecordObject), CharacterGrowthBoardRewards)
FIELDS(CharacterGrowthBoardRewardCatalogue::MasterData, ID, RewardGroupID, Type, Value)

std::vector<GrowthConditionMaterial> MaterialCondition::GetMaterials() const
{
    std::vector<GrowthConditionMaterial> materials;
    for (const auto& material : Materials) {
        if (!material.MaterialId.empty()) materials.push_back({material.MaterialId, material.Value});
    }
    return materials;
}

std::map<std::string, int> MaterialCondition::GetMaterialDict() const
{
    std::map<std::string, int> materials;
    for (const auto& [id, count] : GetMaterials()) {
        if (!materials.emplace(id, count).second) throw ArgumentException("twice in one condition: " + id);
    }
    return materials;
}

}
