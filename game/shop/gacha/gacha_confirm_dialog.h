#pragma once

#include "engine/ui/label.h"
#include "game/shop/gacha/gacha_draws.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

class CommonItemIcon;
class LegalNotationDialog;

// The last question before a draw: what it costs, and what the player has.
class GachaUIConfirmDialog : public DialogBase {
public:
    void Initialize(const GachaData& gacha, DrawStatus status);  // and opens
    Stream<DrawStatus> OnConfirmed() const { return _confirmed; }
    Stream<Unit> OnWantsOrbs() const { return _wantsOrbs; }  // he has too few

    static std::string GetOrbCountText(int count);

protected:
    void OnCreate() override;

private:
    void ShowFree(const GachaOffer& offer);
    void ShowCost(const GachaOffer& offer);
    void Confirm();

    Ref<Label> GachaName, GachaCount, GachaDescription, NeededOrb, OwnedOrb, DrawAbleCount, PurchaseComfirmText;
    Ref<CommonItemIcon> CostImage;
    Ref<Entity> CostItem, FreeSign;  // one of them
    Ref<Entity> PaidOrbSign;         // only orbs that were paid for count
    Ref<Button> LawButton, CancelButton, CloseButton, DrawButton, OrbShopButton;
    Ref<LegalNotationDialog> LegalNotation;

    DrawStatus _drawType;
    Property<bool> _canDraw;
    Subject<DrawStatus> _confirmed;
    Subject<Unit> _wantsOrbs;
};

}
