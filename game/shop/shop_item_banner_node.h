#pragma once

#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/shop/shop_helper.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

using ProductTap = Function<void(const Models::ShopItemPtr& item)>;

// A pack in the shop: a picture of what is in it, how long and how often it can be had, and what it costs.
class ShopItemBannerNode : public ScreenPart {
public:
    void Initialize(const ProductData& product, bool isFirst, const ProductTap& tap);

    static bool PassesShouldHide(const Models::ShopItem& item);
    static bool Purchasable(const ProductData& product);

    // What can't be had takes no tap and its picture is pale, but why it can't stays easy to read.
    static void ShowWhetherForSale(CanvasGroup& whole, CanvasGroup& ware, bool isForSale);

protected:
    void OnStart() override;

private:
    void ShowPrice(const Models::ShopItemCost::ItemCost& cost, bool isFirst);

    Ref<Button> ProductButton;
    Ref<CanvasGroup> Whole, Ware;
    Ref<Image> Banner, Price;
    Ref<Entity> CostOrbIcon, CostPaidOrbLabel;
    Ref<Label> NameText, EndDateText, LimitCountText, CostText, PurchasedText;

    Models::ShopItemPtr _item;
    ProductTap _tap;
};

}
