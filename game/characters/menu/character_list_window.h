#pragma once

#include "engine/ui/list_view.h"
#include "engine/ui/scroll_view.h"
#include "game/data/user/user_character.h"
#include "game/ui/character_opener.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

class CharacterNode;
class CharacterSortBar;

// A large face. It is lent from one character to the next while the list scrolls.
class CharacterListCell : public UIBase {
public:
    Ref<CharacterNode> CharacterListIcon;
};

// All that the player owns, or those that he wants to see, in the order that he wants.
class CharacterListWindow : public ScreenPart {
public:
    void Initialize(const Ref<ICharacterOpener>& menu) { _menu = menu; }
    void Refresh();  // they may have grown

    void SetActiveBadge(bool isActive) { _activeBadge = isActive; }  // if they can grow
    void SetActiveBonus(bool isActive) { _activeEventBonus = isActive; }
    void SetSelectedCharacters(std::vector<std::string> ids);  // they are marked

protected:
    void OnCreate() final;
    void OnEnable() final;

private:
    void ShowCharacters();

    Ref<CharacterSortBar> SortBar;
    Ref<ListView> CharacterListParent;
    Ref<ScrollView> ScrollViewRect;
    Ref<Entity> NobodyThere;

    Ref<ICharacterOpener> _menu;
    bool _activeBadge = true;
    bool _activeEventBonus = true;
    std::vector<std::string> _selectedCharacterIDs;
};

}
