#pragma once

#include "engine/ui/image.h"
#include "game/shop/purchase/shop_item_dialog.h"

namespace Orvane {

// For what costs orbs or money. Who has too few orbs finds the way to more of them.
class PurchaseConfirmDialog : public ShopItemDialog {
public:
    Stream<Unit> OnWantsOrbs() const { return _wantsOrbs; }

protected:
    void OnPrepare() override;
    void Show(const Models::ShopItem& item) override;

private:
    void ShowWords(const Models::ShopItem& item);

    Ref<Entity> MoneyCost, OrbCost;
    Ref<Entity> ProductTextParent, ItemText;  // what the things are called
    Ref<Label> CostText, OrbCaption, OrbBeforeText, OrbAfterText;
    Ref<Button> OrbShopButton;
    Subject<Unit> _wantsOrbs;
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
