/*
 * Leads a shop dialog from the question to its end. Ask remembers the item, lets the derived class
 * fill in its part through Wares and Show, opens the dialog and waits for the cause with which it
 * closes. OK runs Buy, which closes it with Complete or Error. Bought and IsOverItemLimit speak of
 * the item last given to Ask, so Ask has to come first.
 */
#include "game/shop/purchase/shop_item_dialog.h"

#include <algorithm>

#include "engine/ui/button.h"
#include "framework/app/entities.h"
#include "framework/assets/template_factory.h"
#include "game/shop/purchase/purchase_manager.h"
#include "game/ui/currency_bars.h"

namespace Orvane {

FIELDS(ShopItemDialog, BASE(DialogBase), ProductNameText, OKButton, CancelButton, CloseButton, ProductIcons,
       GiftTemplate, Shelf)

namespace {

constexpr float slotWidth = 136;
constexpr std::size_t mostInView = 4;

}

std::vector<Gift> ShopItemDialog::GiftsOf(const Models::ShopItem& item, int count)
{
    std::vector<Gift> gifts;
    for (const auto& content : item.ShopItemGroup.Parameters) {
        // A bundle gets no icon or line of its own. For the rest the amounts are multiplied: 10 in
        // the item, bought 3 times, are 30.
        if (content.ItemType == ItemType::Bundle) continue;
        const auto& id = content.Item ? content.Item->ID : content.Character.ID;
        gifts.push_back({.Type = content.ItemType, .ID = id, .Count = content.Count * count});
    }
    return gifts;
}

void ShopItemDialog::OnCreate()
{
    Bind(OKButton, CanBuy, MenuButtonType::Ok, [this] { return Buy(); });
    BindClose(CancelButton, MenuButtonType::Cancel, Cause::Cancel);
    BindClose(CloseButton);
    OnPrepare();
}

Flow<DialogCause> ShopItemDialog::Ask(Models::ShopItemPtr item)
{
    _item = item;
    _isOverItemLimit = false;
    SetActive(true);
    ProductNameText->SetText(item->Name);
    // The dialog is used again for other items, and their icons would otherwise stay beside the
    // new ones.
    DestroyChildren(*ProductIcons);
    const auto wares = Wares(*item);
    for (const auto& ware : wares) {
        TemplateFactory::Clone<GiftSlot>(*GiftTemplate, {.parent = ProductIcons.Get()})->Show(ware);
    }
    // One item makes the shelf 136 wide, three make it 408, and six stay at 544. An empty list
    // still keeps the width of one.
    Shelf->SetWidth(slotWidth * static_cast<float>(std::clamp<std::size_t>(wares.size(), 1, mostInView)));
    Show(*item);
    co_await Open();
    co_return co_await OnClose();
}

std::vector<Gift> ShopItemDialog::Bought() const { return GiftsOf(*_item, Count()); }

// The purses count when what was bought arrives there, not before.
Flow<Unit> ShopItemDialog::Buy()
{
    const auto purses = Self().Root().GetAllInChildren<Purse>();
    for (const auto& purse : purses) purse->Hold();
    // Kept in a variable because C++ allows no co_await inside a catch block; the dialog is closed
    // after it, in both cases.
    auto cause = Cause::Complete;
    try {
        _isOverItemLimit = co_await PurchaseManager::BuyShopItem(_item->ShopID, _item, Count());
    } catch (const std::exception&) {  // the player has read it
        cause = Cause::Error;
        // Nothing will arrive after a failure, so the purses are let go here. After a success they
        // are still held when this method ends.
        for (const auto& purse : purses) purse->Arrive();
    }
    co_await Close(cause);
}

}
