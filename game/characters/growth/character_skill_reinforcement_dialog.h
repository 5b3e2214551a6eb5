#pragma once

#include "engine/ui/label.h"
#include "engine/ui/paper_figure.h"
#include "game/data/models/skill.h"
#include "game/data/server/growth.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

class GrowthCostList;
class SkillInformation;

// Raises a skill of one of the player's characters by a level. What it does now, what it will do and what that costs is
// shown before; afterwards the next level stands there, as long as there is one.
class CharacterSkillReinforcementDialog : public DialogBase {
public:
    using DialogBase::Open;
    Stream<Unit> Open(const std::string& characterID, Server::StrengthenSkillType type);
    Stream<std::string> OnUpdateCharacter() const { return _onUpdateCharacter; }

protected:
    void OnCreate() override;

private:
    int Hindrance() const;  // the code of the message for it; 0: the skill can rise
    void ShowSkill();
    Flow<Unit> Strengthen();
    Flow<Unit> Celebrate(int level);
    Flow<Unit> ShowResult();

    Ref<Button> OKButton, CancelButton, CloseButton;
    Ref<Button> SkipButton;     // anywhere on the staging
    Ref<Button> ConfirmButton;  // below what the skill was and is now
    std::vector<Ref<Entity>> Asking;
    Ref<Entity> Result;    // in place of the question
    Ref<Entity> Shortage;  // says where more comes from
    Ref<SkillInformation> BeforeSkill, AfterSkill;
    Ref<GrowthCostList> Costs;
    Ref<PaperFigure> CharacterFigure;
    Ref<Entity> SkillEnhanceEffect;

    std::string _characterID;
    Server::StrengthenSkillType _strengthenSkillType = {};
    std::string _jingle;  // of the staging
    Property<bool> _canReinforcement{false};
    Subject<std::string> _onUpdateCharacter;
};

}
