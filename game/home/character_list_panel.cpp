#include "game/home/character_list_panel.h"

#include <algorithm>

#include "engine/ui/button.h"
#include "game/characters/character_sort_bar.h"
#include "game/ui/character_detail_dialog.h"
#include "game/ui/character_node.h"

namespace Orvane {

FIELDS(CharacterChoiceCell, CharacterListIcon)
FIELDS(CharacterListPanel, SortBar, CharacterListParent, ScrollViewRect, NobodyThere, BackButton)

void CharacterChoiceCell::OnStart()
{
    CharacterListIcon->OnButtonClickObservable().Subscribe([this](Unit) { _choose(); }).AddTo(this);
    CharacterListIcon->OnLongTapAsObservable()
        .FlatMap([this](Unit) {
            return CharacterDetailDialog::ShowCharacter(CharacterListIcon->ID, CharacterDetailStatus::HasCharacter);
        })
        .Subscribe()
        .AddTo(this);
}

void CharacterChoiceCell::Initialize(const OwnedCharacter& character, Function<void()> choose)
{
    _choose = std::move(choose);
    CharacterListIcon->Initialize(character);
}

void CharacterListPanel::OnCreate()
{
    SortBar->OnChanged()
        .Subscribe([this](Unit) {
            ShowCharacters();
            ScrollViewRect->ScrollToTop();
        })
        .AddTo(this);
    Bind(BackButton, MenuButtonType::Return, [this] { SetActive(false); });
}

void CharacterListPanel::OnEnable() { SortBar->Reset(); }

void CharacterListPanel::SetSelectedCharacters(std::vector<std::string> ids)
{
    _selectedCharacterIDs = std::move(ids);
    CharacterListParent->Refresh();
}

void CharacterListPanel::ShowCharacters()
{
    const auto characters = SortBar->Characters();
    NobodyThere->SetActive(characters.empty());
    CharacterListParent->Show<CharacterChoiceCell>(
        characters, [this](CharacterChoiceCell& cell, const OwnedCharacter& one) {
            cell.Initialize(one, [this, one] { _selectedCharacter.OnNext(one); });
            cell.CharacterListIcon->ShowSortText(SortBar->SortedBy());
            cell.CharacterListIcon->ShowBadgeIcon(_activeBadge);
            cell.CharacterListIcon->SwitchEventBonusIcon(_activeEventBonus);
            cell.CharacterListIcon->SetSelect(std::ranges::count(_selectedCharacterIDs, one->ID) > 0);
        });
}

}
