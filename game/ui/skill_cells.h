#pragma once

#include <memory>

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "framework/app/behaviour.h"

// How screens show a skill: its name, its picture, its level in the colour of the level and what it does. Some cells
// are too small for all of it, and their templates leave parts out.
namespace Orvane {

namespace Models {
struct SkillData;
}

Color GetLVTextColor(int skillLV);

class SkillCell : public BrindleBehaviour {
public:
    void Show(const std::shared_ptr<const Models::SkillData>& skill);  // none: as Hide
    void Hide();                                                       // shows the cell without a skill

protected:
    Ref<Label> Description;

private:
    Ref<Label> SkillName;
    Ref<Image> SkillIcon;
    Ref<Label> LevelText;
    Ref<Entity> Level;
    Ref<Entity> EmptyMark;
};

// What a character does to bosses.
class SpecialSkillCell : public SkillCell {};

// An action skill with its cool time, or a passive one.
class SkillInformation : public SkillCell {
public:
    void Show(const std::shared_ptr<const Models::SkillData>& skill, float actionSkillCoolTime);  // seconds
    void Lock(int evolution);  // learned with that one; what was shown stays
    void Hide();

private:
    Ref<Label> CoolTimeText;
    Ref<Entity> CoolTime;
    Ref<Entity> LockMark;
};

}
