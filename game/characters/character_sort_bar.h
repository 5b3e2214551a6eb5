#pragma once

#include "game/characters/character_filter.h"
#include "game/data/user/user_character.h"

namespace Orvane {

// Rows of equal characters are told apart in the list by rarity and attribute, and where one is picked by the id.
ENUM(CharacterListRule, List, Edit)
ENUM(SortOrder, Descending = 0, Ascending = 1)

// Those characters in this order. Equal ones keep theirs; a type without a rule changes nothing.
std::vector<OwnedCharacter> Sorted(std::vector<OwnedCharacter> characters, CharacterListRule rule, SortOrder order,
                                   GameConfig::SortType type);

// The tools below a list of characters: two quick ways to sort it, the direction, and all else behind a dialog. The
// list asks what to show whenever something has changed:
//
//     SortBar->OnChanged().Subscribe([this](Unit) { Cells->Show(SortBar->Characters()); });
class CharacterSortBar : public ScreenPart {
public:
    Stream<Unit> OnChanged() const { return _changed; }
    std::vector<OwnedCharacter> Characters() const;  // of the player's own
    Stream<GameConfig::SortType> SortedBy() const { return _sortType; }

    void Reset();  // downwards again; what the dialog says stays

protected:
    void OnCreate() override;

private:
    void Show();
    void Change();

    std::vector<Ref<SelectSortButton>> SortButtonList;  // by level, by rarity
    Ref<SelectSortButton> SortAndFilterButton;
    Ref<SelectSortButton> SortButton;  // the direction
    Ref<Orvane::CharacterFilterDialog> CharacterFilterDialog;
    CharacterListRule Rule = CharacterListRule::List;
    GameConfig::SortType FirstSortType = GameConfig::SortType::LV;

    SortOrder _order = SortOrder::Descending;
    Property<GameConfig::SortType> _sortType{GameConfig::SortType::LV};
    Subject<Unit> _changed;
};

}
