#pragma once

#include "engine/ui/image.h"
#include "game/shop/purchase/shop_item_dialog.h"

namespace Orvane {

// For what costs orbs or money.
class PurchaseConfirmDialog : public ShopItemDialog {
protected:
    void Show(const Models::ShopItem& item) override;

private:
    Ref<Entity> MoneyCost, OrbCost;
    Ref<Label> CostText, OrbCaption, OrbBeforeText, OrbAfterText, NoteText;
};

// For a pass, which is sold for money: how long it runs, and what one gets with it.
class SeasonPassPurchaseConfirmDialog : public ShopItemDialog {
protected:
    std::vector<Gift> Wares(const Models::ShopItem& item) const override;  // all that hangs on its tracks
    void Show(const Models::ShopItem& item) override;

private:
    Ref<Label> CostText, PeriodDaysText, RemainTimeText;
    Ref<Entity> BlackPassAttention;
    Ref<Image> SeasonPassImage;
};

}
