#pragma once

#include "engine/ui/label.h"
#include "game/data/user/user_status.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

// How much a minor may spend in a month, and how much he has spent.
class AgeSelectConfirmDialog : public DialogBase {
public:
    using DialogBase::Open;
    Flow<Cause> Ask(int limit, int amountCharged);

protected:
    void OnCreate() override;

private:
    Ref<Button> AgreeButton, DisagreeButton, XButton;
    Ref<Label> MonthPurchaseValueText, LimitPurchaseValueText;
};

// Before the first purchase for money in a month the player tells how old he is. It closes as complete when he has.
class AgeSelectDialog : public DialogBase {
public:
    static bool IsNeeded();
    Flow<bool> Ask();

protected:
    void OnCreate() override;

private:
    Flow<Unit> Choose(AgeZone zone);
    Flow<Unit> SetAgeVerification(AgeZone zone);

    Ref<Button> U15, U19, O20, CloseButton;
    Ref<AgeSelectConfirmDialog> ConfirmDialog;
};

}
