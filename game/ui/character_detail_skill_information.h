#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "framework/app/behaviour.h"

namespace Orvane {

namespace Models {
struct SkillData;
}

// A plain row that shows a skill, and hides without one.
class CharacterDetailSkillInformation : public BrindleBehaviour {
public:
    void ShowSkill(const std::shared_ptr<const Models::SkillData>& skillData);

private:
    Ref<Image> SkillIconImage;
    Ref<Label> SkillNameText;
    Ref<Label> SkillLVText;
    Ref<Label> SkillDescriptionText;
};

}
