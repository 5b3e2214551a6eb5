#pragma once

#include "engine/ui/label.h"
#include "game/characters/event_bonus.h"
#include "game/ui/boss_icon.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

class CharacterNode;

// What the party screens say of somebody, who may be missing.
struct DeckMember {
    explicit DeckMember(const OwnedCharacter& userCharacter, BonusEvent bonus = BonusEvent::Selected);

    OwnedCharacter UserCharacter;
    std::shared_ptr<const Models::SkillData> Skill;  // the special one
    std::string SkillDescription;
    std::string BossID;          // whom the skill is made for, if for one alone
    std::string EventBonusText;  // empty where there is none

    // What the skill comes to on its level: "パーティーの攻撃力を15%UP".
    static std::string GetEffectiveSkillDescription(const std::shared_ptr<const Models::SkillData>& skill);
};

// A place of the party, or the one for a friend's character.
class DeckCell : public ScreenPart {
public:
    // None leaves the place free.
    void UpdateUI(const OwnedCharacter& userCharacter, BonusEvent bonus = BonusEvent::Selected);
    const OwnedCharacter& Character() const { return _character; }

protected:
    virtual void ShowValues(const UserCharacter&) {}

private:
    Ref<Orvane::CharacterNode> CharacterNode;
    Ref<Entity> CharacterEmpty;
    Ref<Label> CharacterName;
    Ref<BossIcon> SkillBossIcon;
    Ref<Entity> SkillNoneIconObject;
    Ref<Label> SkillDescription;
    Ref<Entity> SkillEmptyDescriptionObject;
    Ref<Label> EventBonusText;

    OwnedCharacter _character;
};

// One of the player's own, who can be exchanged, or dragged to another's place.
class DeckMemberCell : public DeckCell {
public:
    void Initialize(const Stream<bool>& guard);
    Stream<Unit> OnClickEvent() const { return _onClickEvent; }
    Stream<Unit> OnHold() const;
    bool IsBelow(float x) const;  // the finger, on the screen

protected:
    void ShowValues(const UserCharacter& shown) override;

private:
    Ref<Label> HPText, ATKText, DEFText;
    Ref<Button> EditButton;
    Ref<Entity> LeftBoundary, RightBoundary;
    Subject<Unit> _onClickEvent;
};

class AssistCell : public DeckCell {
public:
    Ref<Button> CharacterButton;
};

}
