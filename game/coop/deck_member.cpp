/*
 * Turns an owned character, or none, into the texts and icons of a cell on the party screens.
 * DeckCell::UpdateUI builds a short-lived DeckMember, which gathers the skill, its boss and the
 * bonus text, and then spreads these over the widgets. A subclass adds its own figures through the
 * virtual ShowValues, which is called only when there is a character. DeckMemberCell also passes
 * on clicks and long taps and tells whether a point lies between its boundaries, which dragging
 * needs.
 */
#include "game/coop/deck_member.h"

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "engine/ui/rectangle.h"
#include "game/data/models/character.h"
#include "game/data/models/skill.h"
#include "game/data/skill_effect_types.h"
#include "game/player/effective_skills.h"
#include "game/ui/character_node.h"

namespace Orvane {

FIELDS(DeckCell, CharacterNode, CharacterEmpty, CharacterName, SkillBossIcon, SkillNoneIconObject, SkillDescription,
       SkillEmptyDescriptionObject, EventBonusText)
FIELDS(DeckMemberCell, BASE(DeckCell), HPText, ATKText, DEFText, EditButton, LeftBoundary, RightBoundary)
FIELDS(AssistCell, BASE(DeckCell), CharacterButton)

namespace {

// The first trigger of type UntilBossBattle decides. If its value list is empty the result is
// empty too, and later triggers are not looked at.
std::string BossOf(const Models::SkillData& skill)
{
    for (const auto& trigger : skill.Trigger) {
        if (trigger.TriggerType != SkillEffectFactory::TriggerType::UntilBossBattle) continue;
        return trigger.TriggerValue.empty() ? "" : trigger.TriggerValue[0];
    }
    return "";
}

}

DeckMember::DeckMember(const OwnedCharacter& userCharacter, BonusEvent bonus) : UserCharacter(userCharacter)
{
    // For a missing character Skill stays null and the texts stay empty, so callers may read the
    // fields without a check.
    if (!userCharacter) return;
    Skill = userCharacter->SpecialSkill();
    if (Skill) {
        SkillDescription = Skill->Description;
        BossID = BossOf(*Skill);
    }
    const int percent = EventBonus::PercentNow(userCharacter->ID, bonus);
    // At 0 percent the text stays empty, and UpdateUI hides the label by that. 20 gives
    // "イベントボーナス20%".
    if (percent != 0) EventBonusText = Format("イベントボーナス{0}%", percent);
}

// Describes only the first effect of the skill. An empty result means that there is no wording for
// it, and UpdateUI then falls back on the skill's own description.
std::string DeckMember::GetEffectiveSkillDescription(const Models::SkillDataPtr& skill)
{
    using enum SkillEffectFactory::EffectType;
    if (!skill || skill->SkillEffects.empty()) return "";
    const auto& effect = skill->SkillEffects[0];
    const auto value = [&](std::size_t place) {
        int number = 0;
        // A place past the end of the list yields 0 instead of reading outside it.
        if (place < effect.EffectValues.size()) TryParseNumber(effect.EffectValues[place], number);
        return number;
    };
    switch (effect.EffectType) {
        case State_Buff_Normal:
            // The value is in hundredths of a percent and the division drops the rest: 1500 gives
            // 15, and so does 1550.
            return Format("パーティーの{0}を{1}%UP", TranslationParamType(value(1)), value(2) / 100);
        case State_GoodStatus_GuardSpecialAttack:  // before a run all barriers stand
            return Format("必殺技バリア発動　［{0}/{0}]", value(2));
        case State_GoodStatus_BossDamageUp:
            return Format("{0}属性のダメージを{1}％UP", TranslationAttributes(value(1)), value(2) / 100);
        default:
            return "";
    }
}

void DeckCell::UpdateUI(const OwnedCharacter& userCharacter, BonusEvent bonus)
{
    _character = userCharacter;
    const DeckMember member(userCharacter, bonus);
    const bool hasCharacter = userCharacter != nullptr;
    CharacterNode->SetActive(hasCharacter);
    CharacterEmpty->SetActive(!hasCharacter);
    if (hasCharacter) {
        CharacterNode->Initialize(userCharacter);
        ShowValues(*userCharacter);
    }
    // An owned character may still lack its Character() data; then the name is left empty.
    CharacterName->SetText(hasCharacter && userCharacter->Character() ? userCharacter->Character()->Name : "");
    // A free place shows neither of the two signs for a missing skill; they need a character who
    // has none.
    SkillNoneIconObject->SetActive(hasCharacter && !member.Skill);
    SkillEmptyDescriptionObject->SetActive(hasCharacter && !member.Skill);
    const auto effect = DeckMember::GetEffectiveSkillDescription(member.Skill);
    SkillDescription->SetText(effect.empty() ? member.SkillDescription : effect);
    SkillBossIcon->SetActive(member.Skill != nullptr);
    // The boss goes before the skill's own icon. With neither, the icon has just been switched off
    // and keeps what it last showed.
    if (!member.BossID.empty()) {
        SkillBossIcon->Show(member.BossID);
    } else if (member.Skill) {
        SkillBossIcon->Show(member.Skill);
    }
    EventBonusText->SetText(member.EventBonusText);
    EventBonusText->Self().SetActive(!member.EventBonusText.empty());
}

void DeckMemberCell::Initialize(const Stream<bool>& guard)
{
    OnClickAsObservableSafety(EditButton, 1, 1).Subscribe([this](Unit) { _onClickEvent.OnNext(); }).AddTo(this);
    guard.Subscribe([this](bool isFree) { EditButton->SetInteractable(isFree); }).AddTo(this);
}

void DeckMemberCell::ShowValues(const UserCharacter& shown)
{
    HPText->SetText(shown.ModifiedTotalHP());
    ATKText->SetText(shown.ModifiedTotalATK());
    DEFText->SetText(shown.ModifiedTotalDEF());
}

Stream<Unit> DeckMemberCell::OnHold() const { return OnLongTapAsObservable(EditButton, 0.3f); }

bool DeckMemberCell::IsBelow(float x) const
{
    const auto at = [](const Ref<Entity>& boundary) { return boundary->Get<Rectangle>()->ScreenArea().x; };
    // Both ends count, so a finger exactly on a boundary is inside. Only x is compared; how high
    // the finger is does not matter.
    return at(LeftBoundary) <= x && x <= at(RightBoundary);
}

}
