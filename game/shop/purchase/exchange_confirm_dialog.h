#pragma once

#include "game/shop/purchase/shop_item_dialog.h"

namespace Orvane {

class CommonItemIcon;

// One thing that an exchange takes: how much of it there is before and after.
class ConsumeGroup : public UIBase {
public:
    void Initialize(const Models::ShopItemCost::ItemCost& cost);
    void ShowFor(int count);  // so many exchanges

    static std::string GetItemCountText(ItemType type, std::int64_t amount);

private:
    Ref<CommonItemIcon> ItemIcon;
    Ref<Label> Caption, ConsumeBefore, ConsumeAfter;
    Models::ShopItemCost::ItemCost _cost;
};

// For what is exchanged for goods of the game, as often at once as the player likes.
class ExchangeConfirmDialog : public ShopItemDialog {
protected:
    void OnPrepare() override;
    void Show(const Models::ShopItem& item) override;
    int Count() const override { return _count.Value(); }

private:
    void ShowCount(int count);

    Ref<Button> DecrementButton, MinDecrementButton, IncrementButton, MaxIncrementButton;
    Ref<Label> ExchangeText, ExchangeLimitText, ExchangeCountText;
    Ref<Entity> ExchangeLimitParent;
    std::vector<Ref<ConsumeGroup>> ConsumeIcon;

    std::vector<Ref<ConsumeGroup>> _costs;  // those in use
    Property<int> _count{1};
    Property<int> _most{0};
};

}
