/*
 * Draws the rows of an exchange and the bell icons of the player's bag. A row shows the first gift
 * of its item, and its price either as one money text or as a set of cost slots, not both. As with
 * the pack banner, taps are bound in OnStart and use whatever item and handler Initialize set
 * last.
 */
#include "game/shop/shop_item_node.h"

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "game/rules/shop.h"
#include "game/shop/exchange_cost.h"
#include "game/shop/purchase/shop_item_dialog.h"
#include "game/shop/shop_texts.h"
#include "game/ui/common_item_icon.h"

namespace Orvane {

FIELDS(ShopItemNodeCost, ItemIcon, Amount)
FIELDS(ShopItemNode, ProductButton, Whole, Ware, Content, Price, Name, EndDateText, LimitCountText, MoneyText,
       ShopItemCost)
FIELDS(ShopMaterialIcon, Icon, ItemAmountText, ItemButton)

void ShopItemNodeCost::Initialize(const Models::ShopItemCost::ItemCost& cost)
{
    ShowItemIcon(ItemIcon, cost.ID, cost.ItemType);
    Amount->SetText(FormatNumber(cost.Count, "N0"));
}

void ShopItemNode::OnStart()
{
    Bind(ProductButton, MenuButtonType::Common, [this] { _tap(_item); });
}

void ShopItemNode::Initialize(const ProductData& product, const ProductTap& tap)
{
    _item = product.Info;
    _tap = tap;
    // The count alone decides here; unlike the banner, a row doesn't ask about a pass's offer.
    const bool isLeft = product.Count != 0;
    ShopItemBannerNode::ShowWhetherForSale(*Whole, *Ware, isLeft);
    Price->SetActive(isLeft);
    Name->SetText(_item->Name);
    const auto gifts = ShopItemDialog::GiftsOf(*_item, 1);
    if (!gifts.empty()) Content->Show(gifts.front());
    EndDateText->Self().SetActive(_item->IsShowEndDate);
    EndDateText->SetText(ShopTexts::Remaining(_item->EndDate));
    // At Count 0 the label stays on, as 0 isn't NoLimit, and gives the reason instead of the
    // limit.
    LimitCountText->Self().SetActive(product.Count != Rules::NoLimit);
    LimitCountText->SetText(isLeft ? ShopTexts::Limit(*_item, product.Count) : ShopTexts::WhyNotForSale(*_item));

    const auto& costs = _item->ShopItemCost.Parameters;
    const bool isMoney = ShopHelper::IsSoldForMoney(*_item);
    MoneyText->Self().SetActive(isMoney);
    if (isMoney) MoneyText->SetText(ShopHelper::MoneyText(costs.front().Count));
    // Walks the slots, not the costs, so that unused ones are switched off: with three slots and
    // two costs the third is hidden, and for money all are.
    for (std::size_t i = 0; i < ShopItemCost.size(); ++i) {
        const bool isUsed = !isMoney && i < costs.size();
        ShopItemCost[i]->SetActive(isUsed);
        if (isUsed) ShopItemCost[i]->Initialize(costs[i]);
    }
}

void ShopMaterialIcon::OnStart()
{
    Bind(ItemButton, MenuButtonType::Common, [this] { _tap(_item); });
}

void ShopMaterialIcon::Initialize(const Models::ShopItemPtr& item, const ProductTap& tap)
{
    _item = item;
    _tap = tap;
    const auto& cost = item->ShopItemCost.Parameters.front();
    ShowItemIcon(Icon, cost.ID, cost.ItemType);
    // This is what the player owns, not a price: 12 owned shows as "x12".
    ItemAmountText->SetText(Format("x{0}", ExchangeCost::PossessionAmount(cost)));
}

}
