/*
 * Lists the characters that the sort bar delivers, in its order, and marks the selected ones. A
 * change in the bar fills the list anew through ShowCharacters, and Refresh does the same without
 * moving the scroll position.
 */
#include "game/characters/menu/character_list_window.h"

#include <algorithm>

#include "game/characters/character_sort_bar.h"
#include "game/ui/character_node.h"

namespace Orvane {

FIELDS(CharacterListCell, CharacterListIcon)
FIELDS(CharacterListWindow, SortBar, CharacterListParent, ScrollViewRect, NobodyThere)

void CharacterListWindow::OnCreate()
{
    SortBar->OnChanged()
        .Subscribe([this](Unit) {
            ShowCharacters();
            ScrollViewRect->ScrollToTop();
        })
        .AddTo(this);
}

void CharacterListWindow::OnEnable() { SortBar->Reset(); }

void CharacterListWindow::Refresh() { ShowCharacters(); }

void CharacterListWindow::SetSelectedCharacters(std::vector<std::string> ids)
{
    _selectedCharacterIDs = std::move(ids);
    // Only the marks differ, so the characters are not fetched from the sort bar again.
    CharacterListParent->Refresh();
}

void CharacterListWindow::ShowCharacters()
{
    const auto characters = SortBar->Characters();
    NobodyThere->SetActive(characters.empty());
    CharacterListParent->Show<CharacterListCell>(
        characters, [this](CharacterListCell& cell, const OwnedCharacter& one) {
            // Cells pass from one character to another, so everything is set each time, even what
            // is switched off; otherwise marks of the previous one would remain.
            const auto& icon = cell.CharacterListIcon;
            icon->Initialize(one, _menu);
            icon->ShowSortText(SortBar->SortedBy());
            icon->ShowBadgeIcon(_activeBadge);
            icon->SwitchEventBonusIcon(_activeEventBonus);
            icon->SetSelect(std::ranges::count(_selectedCharacterIDs, one->ID) > 0);
        });
}

}
