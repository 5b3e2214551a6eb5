/*
 * Draws one pack's banner from a ProductData and decides whether it can be bought. The static
 * checks also serve the pack view, which hides and sorts products by them before Initialize draws
 * the rest. Initialize keeps the item and the tap handler in members, and the button bound in
 * OnStart reads them when it is pressed.
 */
#include "game/shop/shop_item_banner_node.h"

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/helpers/texts.h"
#include "game/rules/shop.h"
#include "game/shop/shop_texts.h"
#include "game/state/gv.h"
#include "game/ui/icon_loaders.h"

namespace Orvane {

FIELDS(ShopItemBannerNode, ProductButton, Whole, Ware, Banner, Price, CostOrbIcon, CostPaidOrbLabel, NameText,
       EndDateText, LimitCountText, CostText, PurchasedText)

namespace {

Rules::PassOffer OfferOf(const Models::ShopItem& item)
{
    const auto pass = ShopHelper::PassOf(item);
    // An item without a running pass counts as Hidden, so as a pass it is neither listed nor
    // purchasable.
    if (!pass) return Rules::PassOffer::Hidden;
    return Rules::OfferOf(item.ShopItemGroup.Parameters.front().ItemType, pass->UserSeasonPass);
}

}

bool ShopItemBannerNode::PassesShouldHide(const Models::ShopItem& item)
{
    return ShopHelper::IsPass(item) && OfferOf(item) == Rules::PassOffer::Hidden;
}

bool ShopItemBannerNode::Purchasable(const ProductData& product)
{
    if (product.Count == 0) return false;
    // Stock alone isn't enough for a pass: even with Count at NoLimit it is refused unless its
    // offer is ForSale.
    return !ShopHelper::IsPass(*product.Info) || OfferOf(*product.Info) == Rules::PassOffer::ForSale;
}

void ShopItemBannerNode::ShowWhetherForSale(CanvasGroup& whole, CanvasGroup& ware, bool isForSale)
{
    whole.SetInteractable(isForSale);
    ware.SetAlpha(isForSale ? 1 : 0.5f);
}

void ShopItemBannerNode::OnStart()
{
    Bind(ProductButton, MenuButtonType::Common, [this] { _tap(_item); });
}

void ShopItemBannerNode::Initialize(const ProductData& product, bool isFirst, const ProductTap& tap)
{
    _item = product.Info;
    _tap = tap;
    const bool canBuy = Purchasable(product);
    ShowWhetherForSale(*Whole, *Ware, canBuy);
    ImageAsset::LoadAndSet(Banner, _item->IconAssetName, ShopAssetSetting);
    const bool isLimited = product.Count != Rules::NoLimit;
    // The name shows only where neither a limit nor an end date belongs. A Count of 0 is a limit
    // too, so a sold-out item keeps its name hidden.
    NameText->Self().SetActive(!isLimited && !_item->IsShowEndDate);
    const auto pass = ShopHelper::PassOf(*_item);
    NameText->SetText(pass ? pass->SeasonPassMaster->Name : _item->Name);  // what the picture doesn't say
    EndDateText->Self().SetActive(_item->IsShowEndDate && canBuy);
    EndDateText->SetText(ShopTexts::Remaining(_item->EndDate));
    LimitCountText->Self().SetActive(isLimited && canBuy);
    LimitCountText->SetText(ShopTexts::Limit(*_item, product.Count));
    PurchasedText->Self().SetActive(!canBuy);
    PurchasedText->SetText(ShopTexts::WhyNotForSale(*_item));
    Price->Self().SetActive(canBuy);
    // Only the first cost is shown, so the item must have at least one.
    ShowPrice(_item->ShopItemCost.Parameters.front(), isFirst);
}

void ShopItemBannerNode::ShowPrice(const Models::ShopItemCost::ItemCost& cost, bool isFirst)
{
    const bool isMoney = cost.ItemType == ItemType::Money;
    Price->SetStyle(isFirst ? "button-main" : "button");
    CostOrbIcon->SetActive(!isMoney);
    CostPaidOrbLabel->SetActive(cost.ItemType == ItemType::PaidOrb);
    // A count of 1480 reads "¥1,480" for money, and "1,480" beside the orb icon for any other
    // cost.
    CostText->SetText(isMoney ? ShopHelper::MoneyText(cost.Count) : FormatNumber(cost.Count, "N0"));
}

}
