#pragma once

#include "game/coop/deck_member.h"

namespace Orvane {

class PartyEdit;
class Tab;

// The player's parties: one of them on the line, the leader in the middle. He chooses another by its tab, exchanges a
// member, or takes one off its peg and puts it where another hangs. It stands on the root of a menu, which saves what
// has changed.
class PartyBoard : public ScreenPart {
public:
    void UpdateUI();
    Stream<Unit> OnChange() const { return _changed; }  // something else is shown now
    Stream<bool> IsStill() const;                       // false while a member is on his way

protected:
    void OnCreate() override;

private:
    enum class EditStatus { Editing, Moving };

    void BindTabs();
    void BindCells();
    void UpdateParty();
    void OpenCharacterUIEdit(std::size_t cell);
    Flow<Unit> ChangeCharacter(std::size_t cell);
    void Swap(std::size_t cell, std::size_t other);

    std::vector<Ref<Tab>> SelectPartyButtons;
    std::vector<Ref<DeckMemberCell>> PartyMemberNodes;  // left, centre, right
    Ref<DeckMemberCell> MovePartyMemberNode;            // under the finger
    Ref<Entity> PartyWindow;
    Ref<Orvane::PartyEdit> PartyEdit;
    BonusEvent Bonus = BonusEvent::Selected;

    Property<EditStatus> _currentEditStatus{EditStatus::Editing};
    Subject<Unit> _changed;
};

}
