#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/shop/season_pass_data.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

// Whether the player wants to see in the shop what a pass costs.
class SeasonPassPurchaseDialog : public DialogBase {
public:
    Flow<bool> Ask(SeasonPassData pass);

protected:
    void OnCreate() override;

private:
    Ref<Button> CloseButton, TransitionButton;
    Ref<Image> Banner;
    Ref<Label> Caption;
};

// Whether he pays to reach the next tier at once.
class SeasonPassRankSkipDialog : public DialogBase {
public:
    Flow<bool> Ask(int tier, int cost);
    Stream<Unit> OnWantsOrbs() const { return _wantsOrbs; }  // he has too few

protected:
    void OnCreate() override;

private:
    Ref<Button> CancelButton, XButton, TierSkip, OrbShopButton;
    Ref<Label> CostText, BeforeTier, AfterTier, OwnedText;
    Property<bool> _canPay;
    Subject<Unit> _wantsOrbs;
};

}
