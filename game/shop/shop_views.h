#pragma once

#include "engine/ui/image.h"
#include "engine/ui/list_view.h"
#include "engine/ui/scroll_view.h"
#include "game/shop/shop_item_banner_node.h"
#include "game/ui/tab.h"

namespace Orvane {

using SelectedShop = Property<ShopDetailPtr>;

// One shop in the column at the left edge.
class ShopCategoryNode : public ScreenPart {
public:
    void Initialize(SelectedShop& selectShop, const ShopDetailPtr& detail);

private:
    void ShowSign(const Models::ShopDetail& shop);

    Ref<Button> ShopButton;
    Ref<Image> Sign;
    Ref<Label> Name;
    Ref<Entity> Badge;
};

// One half of the menu, packs or exchanges: its tab, the column of its shops, and what the selected one sells.
class ShopSubCategoryView : public ScreenPart {
public:
    void Initialize(SelectedShop& selectShop, ProductTap tap);
    void UpdateShopNode(std::vector<ShopDetailPtr> details);  // those that have something for the player now

protected:
    virtual void ShowProducts(const Models::ShopDetail& shop) = 0;
    virtual void ScrollToTop() = 0;
    const ProductTap& OnTap() const { return _tap; }

private:
    void Select(const ShopDetailPtr& shop);

    Ref<Tab> MainCategoryNode;
    Ref<Entity> MainBadge;
    Ref<Entity> View;  // hidden while the other half shows
    Ref<Entity> SubCategoryContent;
    Ref<Entity> SubCategoryNodeTemplate;

    SelectedShop* _selectShop = nullptr;
    ProductTap _tap;
    std::vector<ShopDetailPtr> _details;
    std::string _shown;  // the shop that was shown last: after a purchase the player stays where he was
};

class ShopPackView : public ShopSubCategoryView {
protected:
    void ShowProducts(const Models::ShopDetail& shop) override;
    void ScrollToTop() override { BannerProductScroll->ScrollToTop(); }

private:
    Ref<ScrollView> BannerProductScroll;
    Ref<ListView> BannerProductList;
};

// What is exchanged, and how much the player has of what it takes. The heroes' bells are shown as they lie in his bag:
// a tap on one offers its exchange.
class ShopExchangeView : public ShopSubCategoryView {
protected:
    void ShowProducts(const Models::ShopDetail& shop) override;
    void ScrollToTop() override;

private:
    void ShopExchangeCostValue(const Models::ShopDetail& shop);

    Ref<ScrollView> ProductScroll, MaterialScroll;
    Ref<ListView> ProductList, MaterialItemList;
    Ref<Entity> NoneItemTextObject;
    Ref<Entity> RootCostItemIcon;
    Ref<Image> CostItemIcon;
    Ref<Label> CostItemCount;
};

}
