#include <algorithm>
#include <limits>
#include <span>

#include "game/data/server/shop.h"
#include "game/data/tables/shop_tables.h"
#include "game/rules/receipt.h"
#include "game/rules/shop.h"
#include "service/game/game_function.h"
#include "service/game/growth.h"
#include "service/game/items.h"
#include "service/game/missions.h"
#include "service/game/passes.h"
#include "service/game/period.h"

// What the shop sells. For goods of the game one call takes the price and gives what it is for.
//
// Money goes another way, for it can't be given back: the first call only orders, after looking whether the player may.
// Then the device's store takes his money, and a second call shows its receipt. From there on no limit counts any more,
// whatever has changed since the order, and nothing is given twice: the receipt's transaction stands for it. What can't
// be given yet, a pass between two seasons, waits in the store until it can.
namespace service {

namespace {

using ShopItem = Models::ShopItemCatalogue::MasterData;
using Cost = Models::ShopItemCostCatalogue::Cost;

constexpr int mostAtOnce = 99999;

template<class Columns> auto Counting(const Columns& columns, int index)
{
    return std::span(columns.begin(), static_cast<std::size_t>(std::clamp<int>(index, 0, std::size(columns))));
}

std::span<const Cost> CostsOf(Call& call, const ShopItem& item)
{
    const auto* row = call.Table<Models::ShopItemCostCatalogue>().GetMaster(item.CostID);
    if (!row || row->Index < 1) throw Refusal::NotPossible;  // a gap in the table is no gift
    return Counting(row->Costs, row->Index);
}

std::span<const Models::ItemColumns> ContentsOf(Call& call, const ShopItem& item)
{
    const auto* row = call.Table<Models::ShopItemDetailCatalogue>().GetMaster(item.ItemGroupID);
    if (!row) throw Refusal::NotPossible;
    return Counting(row->Contents, row->Index);
}

const Cost* PriceOf(std::span<const Cost> costs)  // none for what isn't sold for money
{
    const auto money = std::ranges::find(costs, ItemType::Money, &Cost::CostItemType);
    return money == costs.end() ? nullptr : &*money;
}

// ---- Whether he may

void CheckPasses(Call& call, const ShopItem& item, int count)
{
    for (const auto& content : ContentsOf(call, item)) {
        if (!Rules::IsPassContent(content.ItemType)) continue;
        const auto pass = FindPass(call, Rules::PassTypeOf(content.ItemType));
        const bool isForSale = Rules::OfferOf(content.ItemType, pass.State) == Rules::PassOffer::ForSale;
        if (!isForSale || count != 1) throw Refusal::PassIsOwned;
    }
}

void CheckIsForSale(Call& call, const ShopItem& item, int count)
{
    const auto& player = call.Caller;
    if (!IsRunning(item.ID, item.StartDate, item.EndDate, call.Now)) throw Refusal::NotRunning;
    if (player.Status.LV < item.OpenUserLV) throw Refusal::PlayerLevelTooLow;
    CheckPasses(call, item, count);
    const int left = Rules::LeftToBuy(item.LimitCount, Rules::BoughtCount(player, item.ID));
    if (left != Rules::NoLimit && left < count) throw Refusal::SoldOut;
}

// ---- What he gets

void GiveContent(Call& call, const Models::ItemColumns& content, int count)
{
    if (Rules::IsPassContent(content.ItemType)) {
        return Rules::Unlock(content.ItemType, FindPass(call, Rules::PassTypeOf(content.ItemType)).State);
    }
    const auto total = std::int64_t{content.ItemCount} * count;
    if (total > std::numeric_limits<int>::max()) throw Refusal::NotPossible;
    if (content.ItemType != ItemType::Character) {
        return Give(call, MakeItem(content.ItemType, content.ItemID, static_cast<int>(total)));
    }
    for (std::int64_t i = 0; i < total; ++i) GiveCharacter(call, content.ItemID);
}

void GiveItem(Call& call, const ShopItem& item, int count)
{
    for (const auto& content : ContentsOf(call, item)) GiveContent(call, content, count);
    CountOf(call.Caller.BuyCounts, item.ID) += count;
}

// ---- The two ways

void Exchange(Call& call, const ShopItem& item, int count)
{
    CheckIsForSale(call, item, count);
    for (const auto& [type, id, price] : CostsOf(call, item)) Pay(call, type, id, std::int64_t{price} * count);
    GiveItem(call, item, count);
    Count(call, MissionCondition::ExchangeItem, count);
}

// Nobody is charged whose receipt would then be worth nothing here.
void CheckStore(const Call& call)
{
    if (call.IsFromOutside && !call.Game.Settings.TakesLocalReceipts) throw Refusal::ShopClosed;
}

void Order(Call& call, const ShopItem& item, const Cost& price)
{
    CheckStore(call);
    CheckIsForSale(call, item, 1);
    const auto& status = call.Caller.Status;
    const auto limit = Rules::MonthlyLimit(status.Age);
    if (limit && std::int64_t{status.AmountCharged} + price.CostItemCount > *limit) throw Refusal::MonthlyLimit;
    call.Orders.Order(call.Caller.ID, price.CostItemID, item.ID, call.Now);
}

// Several items may have the same price, and so the same product in the store: then the order tells which it was.
const ShopItem& ItemPaid(Call& call, const ShopItem& asked, const std::string& product)
{
    const auto* ordered =
        call.Table<Models::ShopItemCatalogue>().GetMaster(call.Orders.ItemOrdered(call.Caller.ID, product));
    return ordered ? *ordered : asked;
}

void Deliver(Call& call, const ShopItem& asked, const Cost& price, const std::string& receiptText)
{
    CheckStore(call);
    const auto receipt = Rules::ReadReceipt(receiptText, call.Game.LocalStoreKey);
    if (!receipt || receipt->TransactionID.empty() || receipt->PlayerID != call.Caller.ID ||
        receipt->ProductID != price.CostItemID) {
        throw Refusal::ReceiptNotAccepted;
    }
    if (call.Orders.IsDelivered(receipt->TransactionID)) return;  // the device asks again: it didn't hear the answer
    const auto& item = ItemPaid(call, asked, receipt->ProductID);
    GiveItem(call, item, 1);
    call.Caller.Status.AmountCharged += price.CostItemCount;
    call.Orders.Deliver(call.Caller.ID, receipt->ProductID, item.ID, receipt->TransactionID, call.Now);
}

Server::BuyResponse Buy(Call& call, const Server::BuyRequest& asked)
{
    const auto* item = call.Table<Models::ShopItemCatalogue>().GetMaster(asked.ItemID);
    if (!item || item->ShopID != asked.ShopID || asked.Count < 1 || asked.Count > mostAtOnce) {
        throw Refusal::NotUnderstood;
    }
    const auto* price = PriceOf(CostsOf(call, *item));
    if (price && asked.Count != 1) throw Refusal::NotUnderstood;  // the store sells one at a time
    if (!price) {
        Exchange(call, *item, asked.Count);
    } else if (asked.Receipt.empty()) {
        Order(call, *item, *price);
    } else {
        Deliver(call, *item, *price, asked.Receipt);
    }
    auto reply = WithParts<Server::BuyResponse>(call);
    reply.BuyCounts = call.Caller.BuyCounts;
    reply.Gacha = call.Caller.Gacha;
    return reply;
}

const GameFunction buy("/api/Buy", Buy);

}

}
