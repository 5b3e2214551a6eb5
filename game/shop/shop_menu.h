#pragma once

#include "game/shop/shop_views.h"
#include "game/ui/loadable_menu.h"

namespace Orvane {

class AgeSelectDialog;
class ExchangeConfirmDialog;
class LegalNotationDialog;
class PurchaseConfirmDialog;
class ReceivedDialog;
class SeasonPassPurchaseConfirmDialog;
class ShopItemDialog;

// Everything that is for sale, shop by shop: packs for money and orbs, exchanges for all else.
class ShopMenu : public ExclusiveButtonBlockUI, public ILoadableMenu {
public:
    Stream<LoadList> GetPreLoaders() override;

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    // The shop with this id, else another of that kind, else the first. All is shown anew, also if it is the same.
    void Refresh(const std::string& shopID, Models::ShopMainCategoryType spare);
    void ShowOrbs();
    Flow<Unit> Buy(Models::ShopItemPtr item);
    ShopItemDialog& DialogFor(const Models::ShopItem& item) const;

    Ref<Orvane::ShopPackView> ShopPackView;
    Ref<Orvane::ShopExchangeView> ShopExchangeView;
    Ref<Button> PurchaseRuleDialogButton;
    Ref<Entity> SeasonPassTipsButton;
    Ref<Orvane::PurchaseConfirmDialog> PurchaseConfirmDialog;
    Ref<Orvane::SeasonPassPurchaseConfirmDialog> SeasonPassPurchaseConfirmDialog;
    Ref<Orvane::ExchangeConfirmDialog> ExchangeConfirmDialog;
    Ref<Orvane::AgeSelectDialog> AgeSelectDialog;
    Ref<LegalNotationDialog> PurchaseRuleDialog;
    Ref<ReceivedDialog> PurchaseResultDialog;

    SelectedShop _selectShop;
};

}
