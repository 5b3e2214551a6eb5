/*
 * Shows the selected party in three cells and lets the player switch parties, exchange a member or
 * drag one to another cell. The parties in gv hold the truth: UpdateUI copies them into the cells,
 * while a drag swaps two cells first and writes their IDs back through UpdateParty. PartyEdit
 * takes the place of PartyWindow while it is open, and its BackEvent brings the window back and
 * redraws it.
 */
#include "game/coop/party_board.h"

#include "engine/input/input.h"
#include "engine/ui/rectangle.h"
#include "framework/rx/observable.h"
#include "game/coop/party_edit.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"
#include "game/ui/tab.h"

namespace Orvane {

FIELDS(PartyBoard, SelectPartyButtons, PartyMemberNodes, MovePartyMemberNode, PartyWindow, PartyEdit, Bonus)

namespace {

using GameConfig::PartyMemberPosition;

// The leader stands in the middle.
constexpr PartyMemberPosition positions[] = {PartyMemberPosition::Assist1, PartyMemberPosition::Main,
                                             PartyMemberPosition::Assist2};
// The index of Main in positions. UpdateUI fills the cells in the same order, so all three must
// change together.
constexpr std::size_t leaderCell = 1;

}

void PartyBoard::OnCreate()
{
    ScreenPart::OnCreate();
    BindTabs();
    BindCells();
    PartyEdit->BackEvent()
        .Subscribe([this](Unit) {
            PartyWindow->SetActive(true);
            UpdateUI();
        })
        .AddTo(this);
}

Stream<bool> PartyBoard::IsStill() const
{
    return _currentEditStatus.Map([](EditStatus status) { return status != EditStatus::Moving; });
}

void PartyBoard::BindTabs()
{
    for (std::size_t i = 0; i < SelectPartyButtons.size(); ++i) {
        SelectPartyButtons[i]->Initialize(static_cast<int>(i));
        SelectPartyButtons[i]->SubscribeClickButton(ScreenBlock(), MenuButtonType::Tab);
        SelectPartyButtons[i]
            ->OnTap()
            .Subscribe([this](int index) {
                gv::Instance().SelectPartyIndex = index;
                UpdateUI();
            })
            .AddTo(this);
    }
}

void PartyBoard::BindCells()
{
    MovePartyMemberNode->SetActive(false);
    PartyEdit->SetBonus(Bonus);
    for (std::size_t i = 0; i < PartyMemberNodes.size(); ++i) {
        const auto& cell = PartyMemberNodes[i];
        cell->Initialize(IsStill());
        cell->OnClickEvent().Subscribe([this, i](Unit) { OpenCharacterUIEdit(i); }).AddTo(this);
        // A hold during a move is dropped, since both would steer the one MovePartyMemberNode.
        cell->OnHold()
            .Filter([this](Unit) { return _currentEditStatus.Value() == EditStatus::Editing; })
            .FlatMap([this, i](Unit) { return ChangeCharacter(i); })
            .Subscribe()
            .AddTo(this);
    }
}

void PartyBoard::UpdateUI()
{
    const auto& state = gv::Instance();
    const auto& party = state.CurrentParty();
    PartyMemberNodes[0]->UpdateUI(party.AssistCharacter01(), Bonus);
    PartyMemberNodes[1]->UpdateUI(party.LeaderCharacter(), Bonus);
    PartyMemberNodes[2]->UpdateUI(party.AssistCharacter02(), Bonus);
    for (std::size_t i = 0; i < SelectPartyButtons.size(); ++i) {
        // With 3 parties and 5 tabs, tabs 3 and 4 are hidden and skipped, as Parties has no entry
        // for them.
        const bool isThere = i < state.Parties.size();
        SelectPartyButtons[i]->SetActive(isThere);
        if (!isThere) continue;
        SelectPartyButtons[i]->ChangeSelected(static_cast<int>(i) == state.SelectPartyIndex);
        SelectPartyButtons[i]->SetText(state.Parties[i].Name);
    }
    _changed.OnNext();
}

// ---- Exchanging and moving members

void PartyBoard::OpenCharacterUIEdit(std::size_t cell)
{
    SoundPlayer::Instance().PlaySFX("se_menu_tap_common");
    PartyWindow->SetActive(false);
    PartyEdit->SetVisible(true, positions[cell]);
}

// The photograph comes off its peg and follows the finger.
Flow<Unit> PartyBoard::ChangeCharacter(std::size_t cell)
{
    const auto& pressed = PartyMemberNodes[cell];
    // Leaves before the status changes, so holding a free cell starts no move.
    if (!pressed->Character()) co_return;
    _currentEditStatus.Set(EditStatus::Moving);
    pressed->SetActive(false);
    MovePartyMemberNode->SetActive(true);
    MovePartyMemberNode->UpdateUI(pressed->Character(), Bonus);

    // Lives in the coroutine's frame, so the lambda can write to it by reference while this waits.
    float x = 0;
    const auto moving = MovePartyMemberNode->Get<Rectangle>();
    co_await Observable::EveryUpdate([moving, &x] {
        const auto& pointers = Input::Current().Pointers();
        // Returns before x is written, so x keeps the last position at which the finger was down.
        if (pointers.empty() || pointers[0].phase == PointerPhase::Ended) return false;
        x = pointers[0].position.x;
        moving->SetAnchoredPosition({moving->Above()->ToLocal(pointers[0].position).x, moving->AnchoredPosition().y});
        return true;
    }).IsFalse();

    MovePartyMemberNode->SetActive(false);
    _currentEditStatus.Set(EditStatus::Editing);
    // The first other cell under the finger wins. If there is none, the member returns to his own
    // cell and the party stays as it was.
    for (std::size_t other = 0; other < PartyMemberNodes.size(); ++other) {
        if (other == cell || !PartyMemberNodes[other]->IsBelow(x)) continue;
        Swap(cell, other);
        break;
    }
    pressed->SetActive(true);
}

// The leader's place is never free.
void PartyBoard::Swap(std::size_t cell, std::size_t other)
{
    // Both are copied before the first UpdateUI replaces what a cell holds.
    const auto moved = PartyMemberNodes[cell]->Character();
    const auto replaced = PartyMemberNodes[other]->Character();
    // Only this direction needs the test: whoever is dropped on the leader is never null, as
    // ChangeCharacter leaves early for a free cell.
    if (cell == leaderCell && !replaced) return;
    PartyMemberNodes[cell]->UpdateUI(replaced, Bonus);
    PartyMemberNodes[other]->UpdateUI(moved, Bonus);
    UpdateParty();
}

void PartyBoard::UpdateParty()
{
    auto& state = gv::Instance();
    auto& ids = state.Parties.at(state.SelectPartyIndex).IDs;
    // The IDs are ordered by PartyMemberPosition, not from left to right: cell 1 writes the place
    // of Main. A free cell writes an empty ID, so the others keep their places.
    ids.resize(PartyMemberNodes.size());
    for (std::size_t i = 0; i < PartyMemberNodes.size(); ++i) {
        const auto& character = PartyMemberNodes[i]->Character();
        ids[static_cast<std::size_t>(positions[i])] = character ? character->ID : "";
    }
}

}
