/*
 * Fills skill cells from the data of a skill and switches them to an empty mark when there is
 * none. SkillInformation sets its lock mark and cool time first and leaves the rest to
 * SkillCell::Show. Parts that a template may lack are checked before use, whereas the name and the
 * empty mark have to be there.
 */
#include "game/ui/skill_cells.h"

#include "engine/core/text.h"
#include "game/data/models/skill.h"
#include "game/ui/icon_loaders.h"

namespace Orvane {

FIELDS(SkillCell, SkillName, Description, SkillIcon, LevelText, Level, EmptyMark)
FIELDS(SpecialSkillCell, BASE(SkillCell))
FIELDS(SkillInformation, BASE(SkillCell), CoolTimeText, CoolTime, LockMark)

Color GetLVTextColor(int skillLV)
{
    const char* color = skillLV == 7 ? "#ffff00" : skillLV == 6 ? "#00ffff" : "#ffffff";
    return Color::Parse(color, Color::White);
}

void SkillCell::Show(const Models::SkillDataPtr& skill)
{
    if (!skill) return Hide();
    EmptyMark->SetActive(false);
    SkillName->SetText(skill->Name);
    if (Description) Description->SetText(skill->Description);
    if (SkillIcon) SkillAssetLoader::LoadAndSetIcon(skill, SkillIcon);
    if (LevelText) {
        LevelText->SetText(skill->LV);
        LevelText->SetColor(GetLVTextColor(skill->LV));
    }
    if (Level) Level->SetActive(true);
    SetActive(true);
}

void SkillCell::Hide()
{
    EmptyMark->SetActive(true);
    if (Level) Level->SetActive(false);
    if (Description) Description->SetText("");
}

void SkillInformation::Show(const Models::SkillDataPtr& skill, float actionSkillCoolTime)
{
    LockMark->SetActive(false);
    CoolTime->SetActive(skill && skill->SkillType == SkillType::Action);
    CoolTimeText->SetText(Format("{0:0.#}秒", actionSkillCoolTime));
    SkillCell::Show(skill);
}

// Has to come after Show, which switches the lock mark off and writes the description again.
void SkillInformation::Lock(int evolution)
{
    LockMark->SetActive(true);
    if (Description) Description->SetText(Format("限界突破{0}で習得", evolution));
}

// Goes through Show, so that the lock mark and the cool time are switched off too.
void SkillInformation::Hide() { Show(nullptr, 0); }

}
