#pragma once

#include "engine/ui/label.h"
#include "framework/app/behaviour.h"
#include "game/data/game_config.h"
#include "game/data/user/user_character.h"

namespace engine {
class Button;
}

namespace Orvane {

class CharacterFace;
class ICharacterOpener;

// The icon of an owned character. Lists show one character after another with the same node.
class CharacterNode : public BrindleBehaviour {
public:
    // In a menu a tap opens the character there. Without one it only reaches the streams below.
    void Initialize(const OwnedCharacter& userCharacter, const Ref<ICharacterOpener>& characterMenu = {});
    void UpdateUI(const OwnedCharacter& userCharacter);               // leaves the tap as it is
    void UpdateUserCharacterUI(const OwnedCharacter& userCharacter);  // level and stars alone

    void ShowSortText(const Stream<GameConfig::SortType>& sort);  // the value by which the list is sorted
    void ShowBadgeIcon(bool set);                                 // if the character can grow now
    void SwitchEventBonusIcon(bool set);                          // if it is worth more in the current event
    void ShowEmpty(bool isEmpty) { Empty->SetActive(isEmpty); }
    void SetSelect(bool isSelected) { SelectObject->SetActive(isSelected); }
    void SetEdit(bool isEdited) { AttackObject->SetActive(isEdited); }
    bool IsEdit() const { return AttackObject->IsActiveSelf(); }

    Stream<Unit> OnLongTapAsObservable() const;
    Stream<Unit> OnButtonClickObservable() const;

    std::string ID;  // of the character
    Ref<Button> CharacterButton;
    Ref<Entity> Empty;

private:
    void ShowSortValue(GameConfig::SortType sort);

    Ref<CharacterFace> Face;
    Ref<Entity> SortTextParent;  // this and the next three are missing where there is no room for them
    Ref<Label> SortTitle;
    Ref<Label> SortText;
    Ref<Label> EventBonusText;
    Ref<Entity> BadgeIcon;
    Ref<Entity> AttackObject;
    Ref<Entity> SelectObject;

    OwnedCharacter _currentCharacter;
    Life _subscriptCharaMenu;
    Life _subscriptSort;
};

}
