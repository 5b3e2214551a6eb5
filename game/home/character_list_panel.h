#pragma once

#include "engine/ui/list_view.h"
#include "engine/ui/scroll_view.h"
#include "game/data/user/user_character.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

class CharacterNode;
class CharacterSortBar;

// A face that can be chosen. A longer touch tells all about it.
class CharacterChoiceCell : public UIBase {
public:
    void Initialize(const OwnedCharacter& character, Function<void()> choose);

    Ref<CharacterNode> CharacterListIcon;

protected:
    void OnStart() override;

private:
    Function<void()> _choose;
};

// All whom the player owns, for choosing one of them. Whoever opens it closes it after the choice.
class CharacterListPanel : public ExclusiveButtonBlockUI {
public:
    Stream<OwnedCharacter> OnSelectedCharacter() const { return _selectedCharacter; }

    void SetSelectedCharacters(std::vector<std::string> ids);  // they are marked
    void SetActiveBadge(bool isActive) { _activeBadge = isActive; }
    void SetActiveBonus(bool isActive) { _activeEventBonus = isActive; }

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    void ShowCharacters();

    Ref<CharacterSortBar> SortBar;
    Ref<ListView> CharacterListParent;
    Ref<ScrollView> ScrollViewRect;
    Ref<Entity> NobodyThere;
    Ref<Button> BackButton;

    std::vector<std::string> _selectedCharacterIDs;
    bool _activeBadge = true;
    bool _activeEventBonus = true;
    Subject<OwnedCharacter> _selectedCharacter;
};

}
