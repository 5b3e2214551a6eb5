/*
 * Shows what a character has become: his old and new maximum level, the passive skill that came
 * with his new evolution, and a row for each value that differs from its starting point. Open
 * fills the window from the character and hands over to DialogBase::Open; ShowValues gives the
 * changed values to the prepared rows, and a row chooses by type which of its three looks to show.
 * The character must already have his new evolution when he is passed in, since the old limit is
 * worked out backwards from it.
 */
#include "game/characters/growth/awakening_dialog.h"

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "game/data/models/character.h"
#include "game/ui/icon_loaders.h"

namespace Orvane {

using Models::AwakeningType;

FIELDS(AwakeningParamNode, ParameterIcon, SkillIcon, ChangeCTIcon, ParameterDescription, SkillIconImage, SkillName,
       Description, AfterDescription, ChangeCDDescription, ChangeCDAfterDescription)
FIELDS(AwakeningDialog, BASE(DialogBase), OKButton, Window, CharacterFigure, MaxLevelBefore, MaxLevelAfter, LearnedText,
       ParamNodes)

// ---- One value

void CharacterAwakeningUpdateParam::LoadIcon(const Ref<Image>& image) const
{
    SkillAssetLoader::LoadAndSetIcon(Skill, image);
}

void AwakeningParamNode::Show(const CharacterAwakeningUpdateParam& param)
{
    const auto seconds = [](const Ref<Label>& label, float value) { label->SetText(Format("{0}秒", value)); };
    switch (param.Type) {
        case AwakeningType::HP:
            ParameterDescription->SetText(Format("HP +{0}", param.After));
            break;
        case AwakeningType::ATK:
            ParameterDescription->SetText(Format("攻撃力 +{0}", param.After));
            break;
        case AwakeningType::DEF:
            ParameterDescription->SetText(Format("防御力 +{0}", param.After));
            break;
        case AwakeningType::ActionSkillCT:
            // This kind of value needs Skill to be set, as its name is read here and its icon by
            // LoadIcon.
            SkillName->SetText(param.Skill->Name);
            param.LoadIcon(SkillIconImage);
            seconds(Description, param.Before);
            seconds(AfterDescription, param.After);
            break;
        case AwakeningType::CharacterChangeCT:
            seconds(ChangeCDDescription, param.Before);
            seconds(ChangeCDAfterDescription, param.After);
            break;
    }
    // Counts on HP and ATK standing before DEF in the enum and the two times after it; a new kind
    // put in front of DEF would get this icon too.
    ParameterIcon->SetActive(param.Type <= AwakeningType::DEF);
    SkillIcon->SetActive(param.Type == AwakeningType::ActionSkillCT);
    ChangeCTIcon->SetActive(param.Type == AwakeningType::CharacterChangeCT);
    SetActive(true);
}

// ---- All of them

void AwakeningDialog::OnCreate()
{
    DialogBase::OnCreate();
    BindClose(OKButton, MenuButtonType::Ok, Cause::Complete);
}

Stream<Unit> AwakeningDialog::Open(const UserCharacter& awakened)
{
    SetActive(true);
    // Evolution has already risen, so one less gives the old limit: with Evolution 2 the text
    // comes from MaxLevel(1).
    MaxLevelBefore->SetText(Rules::MaxLevel(awakened.Evolution - 1));
    MaxLevelAfter->SetText(awakened.GetMaxLV());
    const auto learned = awakened.GetPassiveSkill(awakened.Evolution);
    // An evolution that teaches nothing gives a null skill. The text is emptied then, so that no
    // name stays from an earlier opening.
    LearnedText->SetText(learned ? Format("「{0}」を習得しました", learned->Name) : "");
    ShowValues(awakened);
    CharacterFigure->SetFigure(awakened.ID);
    CharacterFigure->Play("win");
    return DialogBase::Open();
}

// All that his board has given him on the way here.
void AwakeningDialog::ShowValues(const UserCharacter& awakened)
{
    constexpr float heightAround = 460;
    constexpr float rowHeight = 72;
    // The master data counts time in ten-thousandths of a second: 85000 becomes 8.5. The modified
    // times are used below as they come.
    const auto seconds = [](int time) { return static_cast<float>(time) / 10000; };
    const auto& master = *awakened.Character();
    const CharacterAwakeningUpdateParam all[] = {
        {AwakeningType::HP, 0, static_cast<float>(awakened.BonusHP)},
        {AwakeningType::ATK, 0, static_cast<float>(awakened.BonusATK)},
        {AwakeningType::DEF, 0, static_cast<float>(awakened.BonusDEF)},
        {AwakeningType::ActionSkillCT, seconds(master.ActionCT), awakened.ModifiedActionSkillCT(),
         awakened.SkillAction()},
        {AwakeningType::CharacterChangeCT, seconds(master.PlayerCT), awakened.ModifiedPlayerChangeCT()},
    };
    std::size_t shown = 0;
    for (const auto& param : all) {
        // A bonus of 0 equals its Before and gets no row. The others fill the rows from the front
        // without gaps; at() throws when there are more changed values than rows, so up to five
        // are needed.
        if (param.Before != param.After) ParamNodes.at(shown++)->Show(param);
    }
    // Three changed values make the window 460 + 72 * 3 = 676 high.
    Window->SetHeight(heightAround + rowHeight * static_cast<float>(shown));
    // Goes on from the first unused row, which may still show a value from an earlier opening.
    for (; shown < ParamNodes.size(); ++shown) ParamNodes[shown]->Hide();
}

}
