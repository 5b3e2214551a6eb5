/*
 * Turns a tap on a character's icon into a choice and a long tap into the detail dialog. The cell
 * finds its panel among its parents and hands over the icon's ID; the panel looks up the owned
 * character and sends it to its subscribers.
 */
#include "game/home/character_list_panel.h"

#include "engine/ui/button.h"
#include "game/state/gv.h"
#include "game/ui/character_detail_dialog.h"
#include "game/ui/character_node.h"

namespace Orvane {

FIELDS(CharacterChoiceCell, BASE(CharacterListCell))
FIELDS(CharacterListPanel, BASE(CharacterListWindow), BackButton)

void CharacterChoiceCell::OnStart()
{
    CharacterListIcon->OnButtonClickObservable()
        .Subscribe([this](Unit) { GetInParent<CharacterListPanel>()->Choose(CharacterListIcon->ID); })
        .AddTo(this);
    CharacterListIcon->OnLongTapAsObservable()
        .FlatMap([this](Unit) {
            return CharacterDetailDialog::ShowCharacter(CharacterListIcon->ID, CharacterDetailStatus::HasCharacter);
        })
        .Subscribe()
        .AddTo(this);
}

void CharacterListPanel::OnStart()
{
    // Going back just hides the panel; subscribers hear nothing.
    Bind(BackButton, MenuButtonType::Return, [this] { SetActive(false); });
}

void CharacterListPanel::Choose(const std::string& id)
{
    _selectedCharacter.OnNext(gv::Instance().GetUserCharacter(id));
}

}
