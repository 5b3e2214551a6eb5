/*
 * Describes the skill rows for the table reader and registers their list under SKLCatalogue.
 */
#include "game/data/tables/skill_tables.h"

#include "game/data/skill_effect_types.h"
#include "game/data/tables/table.h"

namespace Orvane::Models {

FIELDS(SkillCatalogue, BASE(Host::RecordObject), Skills)
static const Table<&SkillCatalogue::Skills> skills("SKLCatalogue");
FIELDS(SkillCatalogue::SkillMasterData, ID, CharacterID, SkillType, LV, Name, Description, GrowthItem, CP, CoolTime,
       Icon, Effects)
FIELDS(SkillEffectColumns, TriggerType, TriggerValue, TriggerRate, TargetType, EffectType, EffectValue)

std::vector<const SkillCatalogue::SkillMasterData*> SkillCatalogue::GetMastersByGroupID(std::string_view groupID) const
{
    // Every string starts with the empty one, so an empty id would otherwise ask for the whole
    // table.
    if (groupID.empty()) return {};
    return Skills.Starting(groupID);
}

}
