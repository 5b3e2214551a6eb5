/*
 * Tests characters against three groups of toggles and runs the dialog that holds those toggles
 * beside a row of sort buttons. A character has to pass each group, while within a group one
 * matching toggle is enough. The filter keeps no copy of the choice: it reads the toggles at the
 * moment it is asked.
 */
#include "game/characters/character_filter.h"

#include <algorithm>

#include "game/data/models/character.h"
#include "game/data/user/user_character.h"
#include "game/sound/sound_player.h"

namespace Orvane {

FIELDS(SelectSortButton, SelfButton, ButtonText)
FIELDS(CharacterFilterDialog, BASE(DialogBase), AttributeToggle, RarityToggle, EvolutionToggle, SortButtons, SortTypes,
       CloseButton, CancelButton, Set)

namespace {

bool IsAnyOn(const std::vector<Ref<Toggle>>& group)
{
    return std::ranges::any_of(group, [](const auto& toggle) { return toggle->IsOn(); });
}

bool Passes(const std::vector<Ref<Toggle>>& group, int place)
{
    // A place outside the group passes only while nothing in the group is on.
    return !IsAnyOn(group) ||
           (place >= 0 && place < static_cast<int>(group.size()) && group[static_cast<std::size_t>(place)]->IsOn());
}

}

bool CharacterFilter::IsSelectedCharacter(const UserCharacter& character) const
{
    const auto& master = character.Character();
    // Rarity counts from 1 and the toggles from 0, so rarity 3 asks toggle 2; attribute and
    // evolution are used as they are. A character without master data is left out even when no
    // toggle is on.
    return master && Passes(AttributeToggle, static_cast<int>(master->Attributes)) &&
           Passes(RarityToggle, master->Rarity - 1) && Passes(EvolutionToggle, character.Evolution);
}

bool CharacterFilter::IsSelectedFilter() const
{
    return IsAnyOn(AttributeToggle) || IsAnyOn(RarityToggle) || IsAnyOn(EvolutionToggle);
}

void CharacterFilter::Reset() const
{
    for (const auto* group : {&AttributeToggle, &RarityToggle, &EvolutionToggle}) {
        for (const auto& toggle : *group) toggle->SetIsOn(false);
    }
}

void SelectSortButton::OnStart()
{
    OnButtonDownObservable(SelfButton, 0.1f)
        .Subscribe([this](Unit) {
            SoundPlayer::Instance().PlaySFX("se_menu_tap_tab");
            _clicked.OnNext();
        })
        .AddTo(this);
}

void SelectSortButton::SetSelect(bool isSelected) const { SelfButton->SetSelected(isSelected); }
void SelectSortButton::SetText(const std::string& text) const { ButtonText->SetText(text); }

void CharacterFilterDialog::OnCreate()
{
    // Hands the filter references to the dialog's own toggles, so whatever the player switches is
    // what CurrentFilter sees.
    _filter = {AttributeToggle, RarityToggle, EvolutionToggle};
    // Buttons and types are paired by place, and the shorter list sets the limit. ShowSort relies
    // on the same pairing.
    for (std::size_t i = 0; i < std::min(SortButtons.size(), SortTypes.size()); ++i) {
        SortButtons[i]->OnClickEvent().Subscribe([this, type = SortTypes[i]](Unit) { _sort.OnNext(type); }).AddTo(this);
    }
}

void CharacterFilterDialog::ShowSort(GameConfig::SortType type) const
{
    for (std::size_t i = 0; i < std::min(SortButtons.size(), SortTypes.size()); ++i) {
        SortButtons[i]->SetSelect(SortTypes[i] == type);
    }
}

void CharacterFilterDialog::OnStart()
{
    BindClose(CloseButton);
    BindClose(CancelButton);
    Bind(Set, MenuButtonType::Ok, [this] {
        // Listeners are told before the dialog begins to close.
        _set.OnNext();
        return Close(Cause::Close);
    });
}

}
