/*
 * Sorts lists of owned characters and runs the bar that chooses how. Quick buttons and dialog both
 * write the sort type into _sortType, whose changes lead to Change; the direction and a confirmed
 * filter call Change directly. Change redraws the buttons and then tells listeners, who fetch the
 * new list through Characters. That list is built afresh on each call from the player's
 * characters, the dialog's toggles, the type and the direction.
 */
#include "game/characters/character_sort_bar.h"

#include <algorithm>
#include <tuple>

#include "game/data/models/character.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"

namespace Orvane {

FIELDS(CharacterSortBar, SortButtonList, SortAndFilterButton, SortButton, CharacterFilterDialog, Rule, FirstSortType)

using GameConfig::SortType;

namespace {

int ValueOf(const UserCharacter& character, SortType type)
{
    switch (type) {
        case SortType::LV:
            return character.LV;
        case SortType::Rarity:
            return character.Character()->Rarity;
        case SortType::HP:
            return character.ModifiedTotalHP();
        case SortType::ATK:
            return character.ModifiedTotalATK();
        case SortType::DEF:
            return character.ModifiedTotalDEF();
        case SortType::CP:
            return character.CP();
        // Equal values for everybody leave the order to the later keys in Sorted.
        default:
            return 0;
    }
}

}

std::vector<OwnedCharacter> Sorted(std::vector<OwnedCharacter> characters, CharacterListRule rule, SortOrder order,
                                   SortType type)
{
    if (type == SortType::Burst || type == SortType::Type) return characters;
    // Decides what separates equal values: the id when editing, otherwise rarity and then
    // attribute. Sorting by CP uses rarity and attribute even when editing.
    const bool isByID = rule == CharacterListRule::Edit && type != SortType::CP;
    const bool isAscending = order == SortOrder::Ascending;
    // Values are worked out once per character here instead of in every comparison. The id is only
    // a view into the character's own string, which stays in place because moving the shared
    // pointer does not move the character.
    struct Key {
        int value;
        int rarity;
        std::string_view id;
        int attribute;
        OwnedCharacter character;
    };
    std::vector<Key> keys;
    for (auto& one : characters) {
        const auto& master = *one->Character();
        // Braces evaluate from left to right, so the character is moved only after its values have
        // been read. Keys that don't apply get the same filler for everyone and so never decide.
        keys.push_back({ValueOf(*one, type), isByID ? 0 : master.Rarity, isByID ? one->ID : std::string_view(),
                        isByID ? 0 : static_cast<int>(master.Attributes), std::move(one)});
    }
    // Downwards swaps the two sides instead of reversing the result, so full equals keep their
    // incoming order either way. Of two characters at level 30 with rarities 3 and 2, the 3 comes
    // first downwards and last upwards.
    std::ranges::stable_sort(keys, [isAscending](const Key& a, const Key& b) {
        const auto first = std::tie(a.value, a.rarity, a.id);
        const auto second = std::tie(b.value, b.rarity, b.id);
        if (first != second) return isAscending ? first < second : second < first;
        return a.attribute < b.attribute;  // fire first, whatever the direction
    });
    for (std::size_t i = 0; i < keys.size(); ++i) characters[i] = std::move(keys[i].character);
    return characters;
}

void CharacterSortBar::OnCreate()
{
    _sortType.Set(FirstSortType);
    // Has to match the order of SortButtonList, since Show lights place 0 for level and place 1
    // for rarity.
    constexpr SortType quick[] = {SortType::LV, SortType::Rarity};
    for (std::size_t i = 0; i < std::min(SortButtonList.size(), std::size(quick)); ++i) {
        SortButtonList[i]->OnClickEvent().Subscribe([this, type = quick[i]](Unit) { _sortType.Set(type); }).AddTo(this);
    }
    SortButton->OnClickEvent()
        .Subscribe([this](Unit) {
            // The direction is a plain field that nobody observes, so Change has to be called by
            // hand.
            _order = _order == SortOrder::Ascending ? SortOrder::Descending : SortOrder::Ascending;
            Change();
        })
        .AddTo(this);
    SortAndFilterButton->OnClickEvent()
        .FlatMap([this](Unit) {
            SoundPlayer::Instance().PlaySFX("se_menu_window_open");
            return CharacterFilterDialog->Open();
        })
        .Subscribe()
        .AddTo(this);
    CharacterFilterDialog->OnSort().Subscribe([this](SortType type) { _sortType.Set(type); }).AddTo(this);
    CharacterFilterDialog->OnSet().Subscribe([this](Unit) { Change(); }).AddTo(this);
    _sortType.Changes().Subscribe([this](SortType) { Change(); }).AddTo(this);
    Show();
}

std::vector<OwnedCharacter> CharacterSortBar::Characters() const
{
    auto characters = gv::Instance().GetUserCharacters();
    const auto& filter = CharacterFilterDialog->CurrentFilter();
    std::erase_if(characters, [&](const OwnedCharacter& one) { return !filter.IsSelectedCharacter(*one); });
    return Sorted(std::move(characters), Rule, _order, _sortType.Value());
}

void CharacterSortBar::Reset()
{
    _order = SortOrder::Descending;
    Change();
}

void CharacterSortBar::Change()
{
    // The buttons are brought up to date first, so listeners find the bar already showing the new
    // state.
    Show();
    _changed.OnNext();
}

void CharacterSortBar::Show()
{
    const auto type = _sortType.Value();
    const bool isAscending = _order == SortOrder::Ascending;
    SortButtonList[0]->SetSelect(type == SortType::LV);
    SortButtonList[1]->SetSelect(type == SortType::Rarity);
    SortButton->SetText(isAscending ? "昇順" : "降順");
    SortButton->SetSelect(isAscending);
    CharacterFilterDialog->ShowSort(type);
    // Lit when the dialog holds something the quick buttons cannot show: a filter, or another sort
    // type. Sorting by HP, for instance, lights this one and neither of the two.
    SortAndFilterButton->SetSelect(CharacterFilterDialog->CurrentFilter().IsSelectedFilter() ||
                                   (type != SortType::LV && type != SortType::Rarity));
}

}
