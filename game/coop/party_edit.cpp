/*
 * Exchanges the member at one place of the selected party. SetVisible opens it with a place and
 * takes whoever stands there as the first choice; taps then go through Choose, which changes only
 * _chosen and the display. The party itself is written in Apply, and only if the result is valid.
 * Closing runs through SetVisible(false), whose _backEvent tells the opener to show itself again.
 */
#include "game/coop/party_edit.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "game/characters/skill_cells.h"
#include "game/data/models/character.h"
#include "game/server/error_messages.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"
#include "game/ui/character_detail_dialog.h"
#include "game/ui/character_node.h"
#include "game/ui/message_box.h"

namespace Orvane {

FIELDS(PartyEdit, SortBar, Scroll, Content, BeforeEditCharacter, AfterEditCharacter, BeforeCPText, AfterCPText,
       SkillTitleText, SpecialSkillTitleText, WalletInfomation, BackButton, HomeButton, OkButton, CancelButton,
       AfterEditCharacterButton, ActionSkillInformation, PassiveSkillInformation, SpecialSkillCell)

namespace {

// Gives a reference into the shared state, so assigning to it changes the party itself. The call
// throws if no party has the selected index.
std::vector<std::string>& CurrentIDs()
{
    auto& state = gv::Instance();
    return state.Parties.at(state.SelectPartyIndex).IDs;
}

}

void PartyEdit::OnCreate()
{
    Bind(OkButton, MenuButtonType::Ok, [this] { return Apply(); });
    Bind(BackButton, MenuButtonType::Return, [this] { SetVisible(false); });
    Bind(CancelButton, MenuButtonType::Cancel, [this] { SetVisible(false); });
    Bind(HomeButton, MenuButtonType::Common, [this] {
        SetVisible(false);
        _tappedHomeButton.OnNext();
    });
    // Choosing the same ID again takes the choice back, so a tap on the newcomer undoes the
    // change.
    Bind(AfterEditCharacterButton, MenuButtonType::Common, [this] { Choose(_chosen); });
    SortBar->OnChanged()
        .Subscribe([this](Unit) {
            ShowList();
            Scroll->ScrollToTop();
        })
        .AddTo(this);
    BindDetails();
}

// Whoever is held tells about himself.
void PartyEdit::BindDetails()
{
    BeforeEditCharacter->OnLongTapAsObservable()
        .Filter([this](Unit) { return Present() != nullptr; })
        .FlatMap([this](Unit) {
            // Whether or not somebody else was chosen, Choose ends at the present member here, so
            // _chosen is his ID in the next line.
            Choose(Present()->ID);
            return OpenDetail(_chosen);
        })
        .Subscribe()
        .AddTo(this);
    OnLongTapAsObservable(AfterEditCharacterButton, 1)
        .Filter([this](Unit) { return IsChange(); })
        .FlatMap([this](Unit) { return OpenDetail(_chosen); })
        .Subscribe()
        .AddTo(this);
}

void PartyEdit::OnEnable()
{
    const bool isSolo = !gv::Instance().IsTeamPlay;
    HomeButton->Self().SetActive(isSolo);
    WalletInfomation->SetActive(isSolo);
}

void PartyEdit::SetVisible(bool isVisible, PartyMemberPosition position)
{
    if (!isVisible) {
        SetActive(false);
        return _backEvent.OnNext();
    }
    _partyMemberPosition = position;
    SetActive(true);
    const auto present = Present();
    // Must be set before SortBar is reset, because ShowList marks the chosen node.
    _chosen = present ? present->ID : "";
    ShowPresent();
    SortBar->Reset();  // which shows the list
    ShowChoice();
}

void PartyEdit::Refresh()
{
    if (!Self().IsActiveSelf()) return;
    ShowPresent();
    ShowList();
    ShowChoice();
}

void PartyEdit::ShowPresent()
{
    const auto present = Present();
    BeforeEditCharacter->ShowEmpty(!present);
    if (present) BeforeEditCharacter->Initialize(present);
    BeforeCPText->SetText(present ? FormatNumber(present->CP(), "N0") : "ー");
}

bool PartyEdit::IsChange() const
{
    const auto present = Present();
    return !_chosen.empty() && (!present || present->ID != _chosen);
}

Stream<Unit> PartyEdit::OpenDetail(const std::string& characterID) const
{
    if (_openDetail) return _openDetail(characterID);
    return CharacterDetailDialog::ShowCharacter(characterID, CharacterDetailStatus::HasCharacter);
}

OwnedCharacter PartyEdit::Present() const
{
    // An ID that the user doesn't own counts as a free place.
    const auto& id = CurrentIDs().at(static_cast<std::size_t>(_partyMemberPosition));
    return gv::Instance().HasUserCharacter(id) ? gv::Instance().GetUserCharacter(id) : nullptr;
}

void PartyEdit::ShowList()
{
    Content->Show<CharacterNode>(SortBar->Characters(), [this](CharacterNode& node, const OwnedCharacter& one) {
        // Nodes are reused, so each is adopted only once. Subscribed twice, a single tap would
        // call Choose twice and take its own choice back.
        if (std::ranges::find(_characterNodes, Ref<CharacterNode>(&node)) == _characterNodes.end()) Adopt(&node);
        node.Initialize(one);
        node.ShowSortText(SortBar->SortedBy());
        node.SwitchEventBonusIcon(_bonus == BonusEvent::Current || gv::Instance().IsSelectedEvent());
        node.SetEdit(std::ranges::count(CurrentIDs(), one->ID) > 0);
        node.SetSelect(one->ID == _chosen);
    });
}

void PartyEdit::Adopt(const Ref<CharacterNode>& node)
{
    // The ID is read at the tap, since the node may show another character by then.
    node->OnButtonClickObservable()
        .Subscribe([this, node](Unit) {
            SoundPlayer::Instance().PlaySFX("se_menu_tap_common");
            Choose(node->ID);
        })
        .AddTo(this);
    node->OnLongTapAsObservable().FlatMap([this, node](Unit) { return OpenDetail(node->ID); }).Subscribe().AddTo(this);
    _characterNodes.push_back(node);
}

// A second tap takes the choice back.
void PartyEdit::Choose(const std::string& id)
{
    const auto present = Present();
    // With A present, a tap on B chooses B and a second tap returns to A; a tap on A then leaves
    // A. At a free place the second tap leaves nobody chosen.
    _chosen = id != _chosen ? id : present ? present->ID : "";
    for (const auto& node : _characterNodes) node->SetSelect(node->ID == _chosen);
    ShowChoice();
}

void PartyEdit::ShowChoice()
{
    const auto present = Present();
    const auto chosen = _chosen.empty() ? nullptr : gv::Instance().GetUserCharacter(_chosen);
    const bool isChange = IsChange();
    AfterEditCharacter->ShowEmpty(!isChange);
    if (chosen) AfterEditCharacter->Initialize(chosen);
    // Null stands for no change and gives a dash. The skills below get the chosen one regardless,
    // so without a change they are the present member's.
    ShowPower(present, isChange ? chosen : nullptr);
    SkillTitleText->SetText(isChange ? "変更後 所持スキル" : "所持スキル");
    SpecialSkillTitleText->SetText(isChange ? "変更後 ボス特効" : "ボス特効");
    ShowSkills(chosen);
}

void PartyEdit::ShowPower(const OwnedCharacter& present, const OwnedCharacter& chosen)
{
    AfterCPText->SetText(chosen ? FormatNumber(chosen->CP(), "N0") : "ー");
    // A free place counts as 0 and no change as equal: from 1200, 1500 gives "number-up", 900
    // "number-short" and no choice "number".
    const int before = present ? present->CP() : 0;
    const int after = chosen ? chosen->CP() : before;
    AfterCPText->SetStyle(after > before ? "number-up" : after < before ? "number-short" : "number");
}

void PartyEdit::ShowSkills(const OwnedCharacter& character)
{
    // All are hidden first, or skills that this character lacks would still show those of the one
    // before.
    ActionSkillInformation->Hide();
    for (const auto& cell : PassiveSkillInformation) cell->Hide();
    SpecialSkillCell->Hide();
    if (!character || !character->Character()) return;
    ActionSkillInformation->Show(character->SkillAction(), character->ModifiedActionSkillCT());
    const auto& passive = character->Character()->SkillPassive;
    for (std::size_t i = 0; i < std::min(PassiveSkillInformation.size(), passive.size()); ++i) {
        if (passive[i].empty()) continue;
        const int place = static_cast<int>(i);
        PassiveSkillInformation[i]->Show(character->GetPassiveSkill(place), 0);
        // With Evolution 1, places 0 and 1 are open and place 2 is locked.
        if (character->Evolution < place) PassiveSkillInformation[i]->Lock(place);
    }
    SpecialSkillCell->Show(character->SpecialSkill());
}

// The party is changed only when it can be.
Stream<Unit> PartyEdit::Apply()
{
    auto& party = CurrentIDs();
    // The exchange is tried on a copy, so a refusal leaves the party untouched.
    auto changed = party;
    auto& place = changed.at(static_cast<std::size_t>(_partyMemberPosition));
    if (!_chosen.empty() && place != _chosen) {
        // If the chosen one already stands elsewhere, the present one goes there first: for A, B,
        // C with C chosen at place 0, this gives A, B, A and the next line C, B, A. In the other
        // order the present ID would be lost.
        std::ranges::replace(changed, _chosen, place);
        place = _chosen;
    }
    const bool isTwice = std::ranges::any_of(
        changed, [&](const std::string& id) { return !id.empty() && std::ranges::count(changed, id) > 1; });
    // Free places may repeat, but the first must be filled: moving A from place 0 to a free place
    // 1 would empty it, and is refused.
    if (isTwice || changed[0].empty()) {
        return MessageBox::Confirm("パーティー編成", ErrorMessages::Get(24007).Message);
    }
    party = std::move(changed);
    // Closes only after the party is written, because listeners to _backEvent, such as PartyBoard,
    // redraw from it.
    SetVisible(false);
    return ReturnUnit();
}

}
