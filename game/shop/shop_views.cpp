/*
 * Shows the shops in two halves, each with a tab, a column of shops and its products, all driven
 * by one SelectedShop. A tap on a tab or a column entry only sets that property; the subscriptions
 * then mark the selection, update the badges and let the half that owns the shop draw it through
 * ShowProducts. Initialize must come before UpdateShopNode, which hands the stored property to new
 * column entries. The lists must be in place before a shop is selected, since a half recognises
 * its shops by them.
 */
#include "game/shop/shop_views.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "framework/app/entities.h"
#include "framework/assets/template_factory.h"
#include "game/shop/exchange_cost.h"
#include "game/shop/shop_badges.h"
#include "game/shop/shop_item_node.h"
#include "game/state/gv.h"
#include "game/ui/common_item_icon.h"
#include "game/ui/tips_ui.h"

namespace Orvane {

FIELDS(ShopCategoryNode, ShopButton, Sign, Name, Badge)
FIELDS(ShopSubCategoryView, MainCategoryNode, MainBadge, View, SubCategoryContent, SubCategoryNodeTemplate)
FIELDS(ShopPackView, BASE(ShopSubCategoryView), BannerProductScroll, BannerProductList)
FIELDS(ShopExchangeView, BASE(ShopSubCategoryView), ProductScroll, MaterialScroll, ProductList, MaterialItemList,
       NoneItemTextObject, RootCostItemIcon, CostItemIcon, CostItemCount)

namespace {

// What can be had comes first, then what matters more.
void Sort(std::vector<ProductData>& products)
{
    // Greater on pairs puts true before false, then the higher Priority: a purchasable item of
    // priority 1 stands before a sold-out one of priority 9. Equal ones keep the order of
    // GetProductList.
    std::ranges::stable_sort(products, std::greater(), [](const ProductData& product) {
        return std::pair(ShopItemBannerNode::Purchasable(product), product.Info->Priority);
    });
}

const Models::ShopItemCost::ItemCost* CostOf(const Models::ShopDetail& shop)
{
    // The first cost of the first item stands for the whole shop; null if there is none.
    if (shop.ShopItems.empty() || shop.ShopItems.front()->ShopItemCost.Parameters.empty()) return nullptr;
    return &shop.ShopItems.front()->ShopItemCost.Parameters.front();
}

bool HasBell(const ProductData& product)
{
    const auto& cost = product.Info->ShopItemCost.Parameters.front();
    // The generic piece doesn't count as a bell, and a bell of which the player has none is left
    // out.
    return cost.ID != gv::Burst_Piece_GameItem_ID && ExchangeCost::PossessionAmount(cost) > 0;
}

}

// ---- The column of shops

void ShopCategoryNode::Initialize(SelectedShop& selectShop, const ShopDetailPtr& detail)
{
    Name->SetText(detail->Name);
    ShowSign(*detail);
    // The property is captured by reference and must outlive this entry, while the shop is held by
    // its shared pointer.
    Bind(ShopButton, MenuButtonType::Tab, [&selectShop, detail] { selectShop.Set(detail); });
    selectShop
        .Subscribe([this, detail](const ShopDetailPtr& shown) {
            ShopButton->SetSelected(shown == detail);
            // Asked again at each change of selection, since opening a shop marks it read.
            Badge->SetActive(ShopBadges::GetBadgeActive(*detail));
        })
        .AddTo(this);
}

// An exchange is known by what it takes.
void ShopCategoryNode::ShowSign(const Models::ShopDetail& shop)
{
    const auto* cost = CostOf(shop);
    if (shop.ParentCategory == Models::ShopMainCategoryType::Exchange && cost) {
        Sign->SetIcon("");
        return ShowItemIcon(Sign, cost->ID, cost->ItemType);
    }
    const auto& items = shop.ShopItems;
    // Only the first item is looked at, and a pass wins over orbs if both hold.
    const bool isPass = !items.empty() && ShopHelper::IsPass(*items.front());
    const bool isOrb = Models::ShopCategoryID::IsCertainShopCategory(ItemType::PaidOrb, shop);
    Sign->SetIcon(isPass ? "pass" : isOrb ? "orb" : "gift");
}

// ---- One half of the menu

void ShopSubCategoryView::Initialize(SelectedShop& selectShop, ProductTap tap)
{
    _selectShop = &selectShop;
    _tap = std::move(tap);
    MainCategoryNode->SubscribeClickButton(ScreenBlock(), MenuButtonType::Tab);
    MainCategoryNode->OnTap()
        .Subscribe([this](int) {
            // A tap on the tab of the half already shown keeps the shop chosen there. From the
            // other half it leads to the first shop, the most important one.
            const bool isShown = std::ranges::count(_details, _selectShop->Value()) > 0;
            if (!isShown && !_details.empty()) _selectShop->Set(_details.front());
        })
        .AddTo(this);
    selectShop.Subscribe([this](const ShopDetailPtr& shop) { Select(shop); }).AddTo(this);
}

void ShopSubCategoryView::UpdateShopNode(std::vector<ShopDetailPtr> details)
{
    _details = std::move(details);
    MainCategoryNode->SetActive(!_details.empty());
    DestroyChildren(*SubCategoryContent);
    // A single shop needs no column, as the tab alone reaches it.
    if (_details.size() < 2) return;
    for (const auto& detail : _details) {
        TemplateFactory::Clone<ShopCategoryNode>(*SubCategoryNodeTemplate, {.parent = SubCategoryContent.Get()})
            ->Initialize(*_selectShop, detail);
    }
}

void ShopSubCategoryView::Select(const ShopDetailPtr& shop)
{
    const bool isShown = shop && std::ranges::count(_details, shop) > 0;
    MainCategoryNode->ChangeSelected(isShown);
    // Set before the early return, so that the tab of a hidden half keeps its badge current too.
    MainBadge->SetActive(ShopBadges::GetBadgeActive(_details));
    View->SetActive(isShown);
    if (!isShown) return;
    ShowProducts(*shop);
    // The null shop that a refresh sends in between returns above and leaves _shown alone, so the
    // same shop keeps its scroll position. For another shop the old id differs, and the list goes
    // back to the top.
    if (std::exchange(_shown, shop->ID) != shop->ID) ScrollToTop();
}

// ---- Packs

void ShopPackView::ShowProducts(const Models::ShopDetail& shop)
{
    auto products = ShopHelper::GetProductList(shop);
    std::erase_if(products,
                  [](const ProductData& product) { return ShopItemBannerNode::PassesShouldHide(*product.Info); });
    Sort(products);
    // Picked after hiding and sorting, so that the main button style goes to the topmost banner
    // actually listed.
    const auto first = products.empty() ? nullptr : products.front().Info;
    BannerProductList->Show<ShopItemBannerNode>(products,
                                                [this, first](ShopItemBannerNode& node, const ProductData& product) {
                                                    node.Initialize(product, product.Info == first, OnTap());
                                                });
}

// ---- Exchanges

void ShopExchangeView::ShowProducts(const Models::ShopDetail& shop)
{
    auto products = ShopHelper::GetProductList(shop);
    Sort(products);
    const auto type = ShopHelper::TypeOf(shop.ID);
    const bool isBells = type == Models::ShopType::CharaBurstItem;
    if (isBells) std::erase_if(products, [](const ProductData& product) { return !HasBell(product); });
    ProductScroll->Self().SetActive(!isBells);
    MaterialScroll->Self().SetActive(isBells);
    NoneItemTextObject->SetActive(isBells && products.empty());
    // Comes before the bell branch returns, as both kinds of exchange show an amount owned.
    ShopExchangeCostValue(shop);
    if (isBells) {
        MaterialItemList->Show<ShopMaterialIcon>(products, [this](ShopMaterialIcon& icon, const ProductData& product) {
            icon.Initialize(product.Info, OnTap());
        });
        return;
    }
    ProductList->Show<ShopItemNode>(
        products, [this](ShopItemNode& node, const ProductData& product) { node.Initialize(product, OnTap()); });
    if (type == Models::ShopType::GenericBurstItem) {
        TipsUI::ShowTipsAtFirstVisit(Models::TipsSceneID::CharacterBurst).Subscribe().AddTo(this);
    }
}

void ShopExchangeView::ScrollToTop()
{
    ProductScroll->ScrollToTop();
    MaterialScroll->ScrollToTop();
}

// Of the bells each is a currency of its own; there the pieces count that one gets for them.
void ShopExchangeView::ShopExchangeCostValue(const Models::ShopDetail& shop)
{
    static const Models::ShopItemCost::ItemCost piece{.ID = gv::Burst_Piece_GameItem_ID,
                                                      .ItemType = ItemType::MaterialItem};
    // Without any cost the pointer is null and the whole display is hidden.
    const auto* cost = ShopHelper::TypeOf(shop.ID) == Models::ShopType::CharaBurstItem ? &piece : CostOf(shop);
    RootCostItemIcon->SetActive(cost != nullptr);
    if (!cost) return;
    ShowItemIcon(CostItemIcon, cost->ID, cost->ItemType);
    CostItemCount->SetText(FormatNumber(ExchangeCost::PossessionAmount(*cost), "N0"));
}

}
