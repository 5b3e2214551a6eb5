/*
 * Fills one row with a skill's icon, name, level and description, or hides it.
 */
#include "game/ui/character_detail_skill_information.h"

#include "game/data/models/skill.h"
#include "game/ui/icon_loaders.h"

namespace Orvane {

FIELDS(CharacterDetailSkillInformation, SkillIconImage, SkillNameText, SkillLVText, SkillDescriptionText)

void CharacterDetailSkillInformation::ShowSkill(const Models::SkillDataPtr& skillData)
{
    // Set both ways, so that a row hidden earlier comes back when it gets a skill.
    SetActive(skillData != nullptr);
    if (!skillData) return;
    SkillAssetLoader::LoadAndSetIcon(skillData, SkillIconImage);
    SkillNameText->SetText(skillData->Name);
    SkillLVText->SetText(skillData->LV);
    SkillDescriptionText->SetText(skillData->Description);
}

}
