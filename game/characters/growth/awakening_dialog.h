#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/paper_figure.h"
#include "engine/ui/rectangle.h"
#include "game/data/master_types.h"
#include "game/data/models/skill.h"
#include "game/data/user/user_character.h"
#include "game/ui/dialog_base.h"

// What a character has become when he awakens on his board.
namespace Orvane {

struct CharacterAwakeningUpdateParam {
    Models::AwakeningType Type;
    float Before = 0;
    float After = 0;
    Models::SkillDataPtr Skill = nullptr;  // the action skill

    void LoadIcon(const Ref<Image>& image) const;
};

// One value: what was added, or a time before and after.
class AwakeningParamNode : public UIBase {
public:
    void Show(const CharacterAwakeningUpdateParam& param);
    void Hide() { SetActive(false); }

private:
    Ref<Entity> ParameterIcon, SkillIcon, ChangeCTIcon;  // one for each kind of value, with its texts
    Ref<Label> ParameterDescription;
    Ref<Image> SkillIconImage;
    Ref<Label> SkillName, Description, AfterDescription;
    Ref<Label> ChangeCDDescription, ChangeCDAfterDescription;
};

class AwakeningDialog : public DialogBase {
public:
    using DialogBase::Open;
    Stream<Unit> Open(const UserCharacter& awakened);

protected:
    void OnCreate() override;

private:
    void ShowValues(const UserCharacter& awakened);

    Ref<Button> OKButton;
    Ref<engine::Rectangle> Window;
    Ref<PaperFigure> CharacterFigure;
    Ref<Label> MaxLevelBefore, MaxLevelAfter, LearnedText;
    std::vector<Ref<AwakeningParamNode>> ParamNodes;
};

}
