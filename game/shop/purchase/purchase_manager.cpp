#include "game/shop/purchase/purchase_manager.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/rx/flow.h"
#include "engine/rx/run_to_end.h"
#include "framework/assets/catalog_assets_manager.h"
#include "game/data/gv.h"
#include "game/data/master_helper.h"
#include "game/data/master_loader.h"
#include "game/data/tables/shop_tables.h"
#include "game/quest/quest_helper.h"
#include "game/server/ask_server.h"
#include "game/server/server_api.h"
#include "game/server/tracking_manager.h"
#include "game/shop/purchase/host_iap_manager.h"
#include "game/shop/shop_helper.h"
#include "game/ui/message_box.h"

namespace Orvane::PurchaseManager {

namespace {

constexpr const char* caption = "アイテム購入";
constexpr const char* productTable = "PDTCatalogue";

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

const std::string& ProductOf(const Models::ShopItem& item)
{
    const auto& costs = item.ShopItemCost.Parameters;
    return std::ranges::find(costs, ItemType::Money, &Models::ShopItemCost::ItemCost::ItemType)->ID;
}

struct Sold {
    ShopDetailPtr Shop;
    Models::ShopItemPtr Item;
};

// The first item that is sold as this product. If there are more, the services know from the order which it was.
std::optional<Sold> FindSold(const std::string& productID)
{
    const auto master = MasterLoader::GetMaster<Models::Shop>("SHPCatalogue");
    if (!master) return std::nullopt;
    for (const auto& shop : master->Shops) {
        for (const auto& item : shop->ShopItems) {
            if (ShopHelper::IsSoldForMoney(*item) && ProductOf(*item) == productID) return Sold{shop, item};
        }
    }
    return std::nullopt;
}

Stream<Server::BuyResponse> Ask(const Server::BuyRequest& request)
{
    return ServerAPI::BuyAsObservable(request).FlatMap(
        [](const Server::BuyResponse& reply) { return gv::Instance().Store(reply); });
}

// From the receipt to the end. If anything of it fails, the store still has the purchase, and it is begun again.
Flow<Unit> Deliver(StorePurchase purchase)
{
    const auto sold = FindSold(purchase.ProductID);
    if (!sold) throw KeyNotFoundException("no shop sells " + purchase.ProductID);
    co_await Ask({sold->Shop->ID, sold->Item->ID, 1, purchase.Receipt});
    HostIAPManager::Instance().Comfirm(purchase);
    const auto& costs = sold->Item->ShopItemCost.Parameters;
    TrackingManager::Instance().Purchase(purchase.ProductID, sold->Shop->Name, std::to_string(costs.front().Count));
}

void CheckStore()
{
    const auto& store = HostIAPManager::Instance();
    if (!store.IsInitialized()) throw InvalidOperationException("HostIAP is not initialized.");
    if (!store.CanPurchase()) throw InvalidOperationException("HostIAP is processing to purchase.");
}

const char* WhyNot()
{
    return HostIAPManager::Instance().IsInitialized() ? "前回の決済処理が完了していません"
                                                      : "サーバーに接続できません\nネットワーク環境を確認してください";
}

Flow<Unit> Pay(std::string productID)
{
    const auto result = co_await AskServer([productID] { return HostIAPManager::Instance().Purchase(productID); });
    if (result.Pending) {
        co_await MessageBox::Confirm(caption, "決済の準備ができました\n決済完了後、再度ログインしてください");
        throw InvalidOperationException("Purchase Deferred.");
    }
    co_await AskServer([purchase = result.Purchase] { return Deliver(purchase); });
}

Flow<bool> Buy(std::string shopID, Models::ShopItemPtr item, int count)
{
    const bool isMoney = ShopHelper::IsSoldForMoney(*item);
    if (isMoney) co_await HandleExceptionNext(Start(&CheckStore), WhyNot());
    const Server::BuyRequest request{shopID, item->ID, count, ""};
    const auto reply = co_await AskServer([request] { return Ask(request); });
    // Whatever becomes of the screen meanwhile, a payment that has begun goes on to its end.
    if (isMoney) co_await RunToEnd(AsStream(Pay(ProductOf(*item))));
    co_await OrvaneLoading::OrvaneWaitForCompleted([] { return QuestHelper::SelectNewQuest(); });
    co_return reply.AnyOverLimitItem && !isMoney;
}

// One after the other, and no further than the first that fails: the next start of home goes on there.
Flow<Unit> FinishOrders()
{
    auto& store = HostIAPManager::Instance();
    while (const auto purchase = store.DeferredPurchase()) {
        co_await MessageBox::Confirm(caption, "前回の購入処理が正常に終了しませんでした\n再度購入処理を進めます");
        co_await OrvaneLoading::OrvaneWaitForCompleted([purchase] { return Deliver(*purchase); });
        co_await MessageBox::Confirm(caption, "購入が完了しました");
    }
}

}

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
