#include "game/characters/menu/character_list_window.h"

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

void CharacterListWindow::ShowCharacters()
{
    const auto characters = SortBar->Characters();
    NobodyThere->SetActive(characters.empty());
    CharacterListParent->Show<CharacterListCell>(characters,
                                                 [this](CharacterListCell& cell, const OwnedCharacter& one) {
                                                     cell.CharacterListIcon->Initialize(one, _menu);
                                                     cell.CharacterListIcon->ShowSortText(SortBar->SortedBy());
                                                     cell.CharacterListIcon->ShowBadgeIcon(true);
                                                     cell.CharacterListIcon->SwitchEventBonusIcon(true);
                                                 });
}

}
