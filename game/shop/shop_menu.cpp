/*
 * Ties the two halves of the shop screen to one selected shop and runs a purchase from tap to
 * result. _selectShop is the shared state: this menu and both views subscribe to it, and Refresh
 * rebuilds the lists of shops before it sets it. A tap on a product comes back as Buy, which calls
 * Refresh again afterwards so that counts and shops are up to date.
 */
#include "game/shop/shop_menu.h"

#include <algorithm>

#include "engine/ui/button.h"
#include "game/shop/legal_notation_dialog.h"
#include "game/shop/purchase/age_select_dialog.h"
#include "game/shop/purchase/exchange_confirm_dialog.h"
#include "game/shop/purchase/purchase_confirm_dialog.h"
#include "game/shop/shop_badges.h"
#include "game/shop/shop_scene_loader.h"
#include "game/state/gv.h"
#include "game/state/schedule.h"
#include "game/ui/message_box.h"
#include "game/ui/received_dialog.h"

namespace Orvane {

FIELDS(ShopMenu, ShopPackView, ShopExchangeView, PurchaseRuleDialogButton, SeasonPassTipsButton, PurchaseConfirmDialog,
       SeasonPassPurchaseConfirmDialog, ExchangeConfirmDialog, AgeSelectDialog, PurchaseRuleDialog,
       PurchaseResultDialog)

Stream<ILoadableMenu::LoadList> ShopMenu::GetPreLoaders() { return Return(ShopSceneLoader::GetPreLoaders()); }

void ShopMenu::OnCreate()
{
    Bind(PurchaseRuleDialogButton, MenuButtonType::OpenWindow, [this] { return PurchaseRuleDialog->Open(); });
    // Subscribed ahead of the views, whose Initialize calls follow below, because they read the
    // badges that MarkRead changes.
    _selectShop
        .Subscribe([this](const ShopDetailPtr& shop) {
            if (!shop) return;
            ShopBadges::MarkRead(*shop);  // before its tabs look
            SeasonPassTipsButton->SetActive(
                std::ranges::any_of(shop->ShopItems, [](const auto& item) { return ShopHelper::IsPass(*item); }));
        })
        .AddTo(this);
    PurchaseConfirmDialog->OnWantsOrbs().Subscribe([this](Unit) { ShowOrbs(); }).AddTo(this);
    const ProductTap tap = [this](const Models::ShopItemPtr& item) { Buy(item).Subscribe().AddTo(this); };
    ShopPackView->Initialize(_selectShop, tap);
    ShopExchangeView->Initialize(_selectShop, tap);
}

void ShopMenu::OnEnable()
{
    Refresh(gv::Instance().SceneParameter.GetShopCategoryID(), Models::ShopMainCategoryType::None);
}

void ShopMenu::Refresh(const std::string& shopID, Models::ShopMainCategoryType spare)
{
    const auto catalogues = ShopHelper::GetCatalogues();
    ShopBadges::MarkRestRead(catalogues);
    // Cleared first so that both halves hide while their lists are replaced. The choice is
    // announced only at the end, when the new lists can recognise it, and even if it is the same
    // shop as before.
    _selectShop.Set(nullptr);
    ShopPackView->UpdateShopNode(catalogues.Packs);
    ShopExchangeView->UpdateShopNode(catalogues.Exchanges);
    _selectShop.SetAndNotify(catalogues.GetDetail(shopID, spare));
}

void ShopMenu::ShowOrbs()
{
    const auto packs = ShopHelper::GetCatalogues().Packs;
    const auto found = std::ranges::find_if(packs, [](const auto& shop) {
        return Models::ShopCategoryID::IsCertainShopCategory(ItemType::PaidOrb, *shop);
    });
    // With no orb shop among the packs, the selection stays as it is.
    if (found != packs.end()) _selectShop.Set(*found);
}

ShopItemDialog& ShopMenu::DialogFor(const Models::ShopItem& item) const
{
    // Tested first, so an exchange gets its own dialog whatever it contains.
    if (ShopHelper::IsExchange(item)) return *ExchangeConfirmDialog;
    // The boost changes a pass, but has no time and no picture of its own.
    const auto isPass = [](const auto& content) { return IsPass(content.ItemType); };
    if (std::ranges::any_of(item.ShopItemGroup.Parameters, isPass)) return *SeasonPassPurchaseConfirmDialog;
    return *PurchaseConfirmDialog;
}

// The item is taken by value, so the coroutine holds it across its waits and the Refresh.
Flow<Unit> ShopMenu::Buy(Models::ShopItemPtr item)
{
    if (EtcHelper::CheckDayChangedSinceLastScene()) co_return;
    if (ShopHelper::IsSoldForMoney(*item) && AgeSelectDialog::IsNeeded()) {
        if (!co_await AgeSelectDialog->Ask()) co_return;
    }
    auto& dialog = DialogFor(*item);
    const auto cause = co_await dialog.Ask(item);
    // Any other cause leaves the shop untouched. An error shows no result but still refreshes.
    if (cause != DialogCause::Complete && cause != DialogCause::Error) co_return;
    if (cause == DialogCause::Complete) {
        PurchaseResultDialog->Show(dialog.Bought(),
                                   ShopHelper::IsPass(*item) ? "ごほうびは、パスの画面で受け取れます。" : "");
    }
    // The copied pointer keeps the ID alive, which Refresh takes by reference and still reads
    // after it has cleared the selection. The parent category is the spare in case this shop is no
    // longer listed.
    if (const auto shop = _selectShop.Value()) Refresh(shop->ID, shop->ParentCategory);
    if (!dialog.IsOverItemLimit()) co_return;
    co_await PurchaseResultDialog->OnClose();
    co_await MessageBox::Confirm("確認", "所持上限の為、メールボックスに送付しました");
}

}
