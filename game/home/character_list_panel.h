#pragma once

#include "game/characters/menu/character_list_window.h"

namespace Orvane {

// A face that can be chosen. A longer touch tells all about it.
class CharacterChoiceCell : public CharacterListCell {
protected:
    void OnStart() override;
};

// All whom the player owns, for choosing one of them. Whoever opens it closes it after the choice.
class CharacterListPanel : public CharacterListWindow {
public:
    Stream<OwnedCharacter> OnSelectedCharacter() const { return _selectedCharacter; }
    void Choose(const std::string& id);

protected:
    void OnStart() override;

private:
    Ref<Button> BackButton;
    Subject<OwnedCharacter> _selectedCharacter;
};

}
