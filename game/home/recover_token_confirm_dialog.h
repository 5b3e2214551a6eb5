#pragma once

#include "game/coop/recover_token.h"
#include "game/ui/common_item_icon.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

class LegalNotationDialog;

// One way to fill up the tokens: what it takes, and how much of that the player has.
class RecoverTokenItemIcon : public ScreenPart {
public:
    void Initialize(ItemType type, int owned);
    void SetActiveSelected(bool isSelected) { SelectedObject->SetActive(isSelected); }

    Ref<Button> SelectButton;

private:
    Ref<CommonItemIcon> ItemIcon;
    Ref<Entity> SelectedObject;
};

// Comes up when the player wants to start a quest without enough tokens: for orbs or an item they are full again, and
// the quest goes on either way.
class RecoverTokenConfirmDialog : public DialogBase, public IRecoverToken {
public:
    using DialogBase::Open;
    Stream<Unit> Open(Function<Stream<Unit>()> questStart) override;

protected:
    void OnCreate() override;

private:
    struct Cost {
        int Owned;
        int Needed;
    };
    Cost CostOf(bool isOrb) const;
    void Initialize();
    void Select(bool isOrb);
    void Heal();
    Stream<Unit> Cancel();

    Ref<RecoverTokenItemIcon> TokenRecoverItemIcon, OrbIcon;
    Ref<Label> NeededOrb;
    Ref<Entity> BossQuestCaution, ScoreCaution;
    Ref<Button> LawButton, CloseButton, CancelButton, HealButton;
    Ref<Orvane::LegalNotationDialog> LegalNotationDialog;

    bool _isSelectedOrb = true;
    Property<bool> _canHeal;
    Function<Stream<Unit>()> _questStart;
};

}
