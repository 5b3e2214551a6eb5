#pragma once

#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/shop/shop_item_banner_node.h"
#include "game/ui/gift.h"

namespace Orvane {

// One thing that an exchange takes.
class ShopItemNodeCost : public UIBase {
public:
    void Initialize(const Models::ShopItemCost::ItemCost& cost);

private:
    Ref<Image> ItemIcon;
    Ref<Label> Amount;
};

// A row of an exchange: what one gets and what goes for it.
class ShopItemNode : public ScreenPart {
public:
    void Initialize(const ProductData& product, const ProductTap& tap);

protected:
    void OnStart() override;

private:
    Ref<Button> ProductButton;
    Ref<CanvasGroup> Whole, Ware;
    Ref<GiftSlot> Content;
    Ref<Entity> Price;
    Ref<Label> Name, EndDateText, LimitCountText, MoneyText;
    std::vector<Ref<ShopItemNodeCost>> ShopItemCost;

    Models::ShopItemPtr _item;
    ProductTap _tap;
};

// A hero's bell in the player's bag, which its own exchange takes.
class ShopMaterialIcon : public ScreenPart {
public:
    void Initialize(const Models::ShopItemPtr& item, const ProductTap& tap);

protected:
    void OnStart() override;

private:
    Ref<Image> Icon;
    Ref<Label> ItemAmountText;
    Ref<Button> ItemButton;

    Models::ShopItemPtr _item;
    ProductTap _tap;
};

}
