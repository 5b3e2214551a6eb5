/*
 * Takes a purchase from the order to the delivered goods, and picks up those that were cut off.
 * Buy sends the order to the server, and for money goes on to Pay, which gets a purchase from
 * HostIAPManager and hands it to Deliver. FinishOrders enters at Deliver with purchases the store
 * still holds. A failure travels as an exception, up to the dialog for a new purchase and into the
 * log for an old one. Initialize has to succeed before anything can be bought for money.
 */
#include "game/shop/purchase/purchase_manager.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/rx/flow.h"
#include "engine/rx/run_to_end.h"
#include "framework/assets/catalog_assets_manager.h"
#include "game/data/master_helper.h"
#include "game/data/master_loader.h"
#include "game/data/tables/shop_tables.h"
#include "game/quest/quest_helper.h"
#include "game/server/ask_server.h"
#include "game/server/server_api.h"
#include "game/server/tracking_manager.h"
#include "game/shop/purchase/host_iap_manager.h"
#include "game/shop/shop_helper.h"
#include "game/state/gv.h"
#include "game/ui/message_box.h"

namespace Orvane::PurchaseManager {

namespace {

constexpr const char* caption = "アイテム購入";
// Initialize loads the table by this name and releases it by the same name with ".asset" behind
// it.
constexpr const char* productTable = "PDTCatalogue";

// Throws on an unknown name, so a single bad row leaves ProductsOf without any list to give to the
// store.
StoreProductType TypeOf(const std::string& text)
{
    const auto* known = NamesOf(Tag<StoreProductType>{}).Find(text);
    if (!known) throw NotSupportedException("a product of the type \"" + text + "\"");
    return StoreProductType{known->value};
}

std::vector<HostIAPProduct> ProductsOf(const Models::PurchaseProductCatalogue& table)
{
    std::vector<HostIAPProduct> products;
    for (const auto& row : table.PurchaseProducts) {
        products.push_back({row.ProductID, TypeOf(row.ProductType), row.ProductName, row.Price});
    }
    return products;
}

// Only for items that pass IsSoldForMoney: the search result is used without asking whether there
// was one. The reference points into the item and lives no longer than it does.
const std::string& ProductOf(const Models::ShopItem& item)
{
    const auto& costs = item.ShopItemCost.Parameters;
    return std::ranges::find(costs, ItemType::Money, &Models::ShopItemCost::ItemCost::ItemType)->ID;
}

// Reports the first item that is sold for this product, and stops there, so a product offered in
// two shops is counted once, under the shop that comes first in the master. Without a master
// nothing is reported, and the purchase goes on.
void Track(const std::string& productID)
{
    const auto master = MasterLoader::GetMaster<Models::Shop>("SHPCatalogue");
    if (!master) return;
    for (const auto& shop : master->Shops) {
        for (const auto& item : shop->ShopItems) {
            if (!ShopHelper::IsSoldForMoney(*item) || ProductOf(*item) != productID) continue;
            const int price = item->ShopItemCost.Parameters.front().Count;
            return TrackingManager::Instance().Purchase(productID, shop->Name, std::to_string(price));
        }
    }
}

// The reply passes through Store before the caller gets it, so whoever awaits this finds the
// player's data already brought up to date.
Stream<Server::BuyResponse> Ask(const Server::BuyRequest& request)
{
    return ServerAPI::BuyAsObservable(request).FlatMap(
        [](const Server::BuyResponse& reply) { return gv::Instance().Store(reply); });
}

// From the receipt, which says all, to the end. If anything of it fails, the store still has the purchase, and it is
// begun again. Yields what the player has to know if he gets something else than he has paid for.
Flow<std::string> Deliver(StorePurchase purchase)
{
    // A failure here throws and skips the rest, so the purchase is confirmed only after the server
    // has answered and the answer is stored. Confirming first would give up the one thing from
    // which a delivery can be repeated.
    const auto reply = co_await Ask({.Count = 1, .Receipt = purchase.Receipt});
    HostIAPManager::Instance().Comfirm(purchase);
    Track(purchase.ProductID);
    co_return reply.Notice.empty() ? "" : reply.Notice + "\n\nメールをご覧ください。";
}

// Throws instead of returning false, because Buy wraps it in Start and hands its failure to
// HandleExceptionNext.
void CheckStore()
{
    const auto& store = HostIAPManager::Instance();
    if (!store.IsInitialized()) throw InvalidOperationException("HostIAP is not initialized.");
    if (!store.CanPurchase()) throw InvalidOperationException("HostIAP is processing to purchase.");
}

// The text that goes with CheckStore. It tells the same two cases apart, so a further condition
// there needs its own words here.
const char* WhyNot()
{
    return HostIAPManager::Instance().IsInitialized() ? "前回の決済処理が完了していません"
                                                      : "サーバーに接続できません\nネットワーク環境を確認してください";
}

// Ends normally only if the player got what he paid for. The other ways out throw after he has
// read a message, so that the dialog closes with Cause::Error and not as a completed purchase.
Flow<Unit> Pay(std::string productID)
{
    const auto result = co_await AskServer([productID] { return HostIAPManager::Instance().Purchase(productID); });
    // A pending payment has nothing to deliver yet. The player is told to log in again once it has
    // gone through.
    if (result.Pending) {
        co_await MessageBox::Confirm(caption, "決済の準備ができました\n決済完了後、再度ログインしてください");
        throw InvalidOperationException("Purchase Deferred.");
    }
    const auto notice = co_await AskServer([purchase = result.Purchase] { return Deliver(purchase); });
    if (notice.empty()) co_return;
    co_await MessageBox::Confirm(caption, notice);
    throw InvalidOperationException("The payment has brought something else.");
}

// Takes its arguments by value, since a coroutine may still run when the caller's variables are
// gone.
Flow<bool> Buy(std::string shopID, Models::ShopItemPtr item, int count)
{
    const bool isMoney = ShopHelper::IsSoldForMoney(*item);
    // The store is checked before the server gets the order, so one that isn't ready stops
    // everything at the start.
    if (isMoney) co_await HandleExceptionNext(Start(&CheckStore), WhyNot());
    const Server::BuyRequest request{shopID, item->ID, count, ""};
    const auto reply = co_await AskServer([request] { return Ask(request); });
    // Whatever becomes of the screen meanwhile, a payment that has begun goes on to its end.
    if (isMoney) co_await RunToEnd(AsStream(Pay(ProductOf(*item))));
    co_await OrvaneLoading::OrvaneWaitForCompleted([] { return QuestHelper::SelectNewQuest(); });
    // For money the answer is always false, whatever the reply to the order says.
    co_return reply.AnyOverLimitItem && !isMoney;
}

// One after the other, and no further than the first that fails: the next start of home goes on there.
Flow<Unit> FinishOrders()
{
    auto& store = HostIAPManager::Instance();
    // Asks the store anew in each round and ends when it has nothing left. Deliver confirms the
    // purchase before it returns; one that fails throws out of the loop, so it isn't tried again
    // and again.
    while (const auto purchase = store.DeferredPurchase()) {
        if (!HostIAPManager::IsMine(*purchase)) {  // its owner finds the goods wherever he plays now
            co_await Deliver(*purchase);
            continue;
        }
        co_await MessageBox::Confirm(caption, "前回の購入処理が正常に終了しませんでした\n再度購入処理を進めます");
        const auto notice = co_await OrvaneLoading::OrvaneWaitForCompleted([purchase] { return Deliver(*purchase); });
        co_await MessageBox::Confirm(caption, notice.empty() ? "購入が完了しました" : notice);
    }
}

}

// An error is logged and swallowed, so whoever waits for this goes on without a store, and
// CheckStore stops a later purchase. The table is released whether or not the store could be
// opened.
Stream<Unit> Initialize()
{
    return MasterHelper::LoadMaster<Models::PurchaseProductCatalogue>(productTable)
        .FlatMap([](const Asset<Models::PurchaseProductCatalogue>& table) {
            const auto products = ProductsOf(*table);
            return OrvaneLoading::OrvaneWaitForCompleted(
                [products] { return HostIAPManager::Instance().Initialize(products); });
        })
        .CatchAll([](const std::exception_ptr& error) {
            LogError("the device's store", error);
            return std::optional(Empty<Unit>());
        })
        .Finally([] { GlobalCatalogAssetsManager::Release(std::string(productTable) + ".asset"); });
}

Stream<bool> BuyShopItem(const std::string& shopID, const Models::ShopItemPtr& shopItem, int count)
{
    // Defer holds the purchase back until somebody subscribes, and each subscription buys anew.
    // The captures are copies, as the references may be gone by then.
    return Defer([shopID, shopItem, count] { return Buy(shopID, shopItem, count); });
}

Stream<Unit> ProcessPendingOrder()
{
    return Defer(&FinishOrders).CatchAll([](const std::exception_ptr& error) {
        LogWarning("An order stays open: " + GetRootCauseMessage(error));
        return std::optional(Empty<Unit>());
    });
}

}
