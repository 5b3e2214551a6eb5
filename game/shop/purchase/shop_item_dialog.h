#pragma once

#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "game/shop/shop_helper.h"
#include "game/ui/dialog_base.h"
#include "game/ui/gift.h"

namespace Orvane {

// The question before the shop takes something: what it sells, what that costs, no and yes. The dialog closes when the
// player has what he paid for, or has read why he hasn't.
class ShopItemDialog : public DialogBase {
public:
    Flow<Cause> Ask(Models::ShopItemPtr item);

    std::vector<Gift> Bought() const;                          // what came of a yes
    bool IsOverItemLimit() const { return _isOverItemLimit; }  // some of it lies in the mail box

    static std::vector<Gift> GiftsOf(const Models::ShopItem& item, int count);

protected:
    void OnCreate() final;
    virtual void OnPrepare() {}
    virtual void Show(const Models::ShopItem& item) = 0;
    virtual int Count() const { return 1; }
    virtual std::vector<Gift> Wares(const Models::ShopItem& item) const { return GiftsOf(item, 1); }  // shown before

    Ref<Label> ProductNameText;
    Property<bool> CanBuy;

private:
    Flow<Unit> Buy();

    Ref<Button> OKButton, CancelButton, CloseButton;
    Ref<Entity> ProductIcons;  // what one gets
    Ref<Entity> GiftTemplate;
    Ref<engine::Rectangle> Shelf;  // as wide as they are; more than four scroll

    Models::ShopItemPtr _item;
    bool _isOverItemLimit = false;
};

}
