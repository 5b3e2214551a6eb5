#include "game/data/server/shop.h"
#include "game/rules/shop.h"
#include "service/game/game_function.h"
#include "service/game/goods.h"
#include "service/game/items.h"
#include "service/game/missions.h"
#include "service/game/passes.h"
#include "service/game/payments.h"
#include "service/game/period.h"

// What the shop sells. For goods of the game one call takes the price and gives what it is for.
//
// Money goes another way, for it can't be given back: the first call only orders, after looking whether the player may.
// Then the device's store takes his money, and a second call shows its receipt, which alone decides what he gets.
namespace service {

namespace {

constexpr int mostAtOnce = 99999;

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

// Nobody is charged whose receipt would then be worth nothing here.
void CheckStore(const Call& call)
{
    if (call.IsFromOutside && !call.Game.Settings.TakesLocalReceipts) throw Refusal::ShopClosed;
}

// ---- The two ways

void Exchange(Call& call, const ShopItem& item, int count)
{
    CheckIsForSale(call, item, count);
    for (const auto& [type, id, price] : CostsOf(call, item)) Pay(call, type, id, std::int64_t{price} * count);
    GiveGoods(call, item, count);
    Count(call, MissionCondition::ExchangeItem, count);
}

void Order(Call& call, const ShopItem& item, const Cost& price)
{
    CheckIsForSale(call, item, 1);
    const auto& status = call.Caller.Status;
    const auto limit = Rules::MonthlyLimit(status.Age);
    if (limit && std::int64_t{status.AmountCharged} + price.CostItemCount > *limit) throw Refusal::MonthlyLimit;
    call.Orders.Enter(call.Caller.ID, price.CostItemID, {item.ID, call.Now});
}

void ExchangeOrOrder(Call& call, const Server::BuyRequest& asked)
{
    const auto* item = call.Table<Models::ShopItemCatalogue>().GetMaster(asked.ItemID);
    if (!item || item->ShopID != asked.ShopID || asked.Count < 1 || asked.Count > mostAtOnce) {
        throw Refusal::NotUnderstood;
    }
    const auto* price = PriceOf(call, *item);
    if (!price) return Exchange(call, *item, asked.Count);
    if (asked.Count != 1) throw Refusal::NotUnderstood;  // the store sells one at a time
    CheckStore(call);
    Order(call, *item, *price);
}

Server::BuyResponse Buy(Call& call, const Server::BuyRequest& asked)
{
    std::string notice;
    if (asked.Receipt.empty()) {
        ExchangeOrOrder(call, asked);
    } else {
        CheckStore(call);
        notice = HandIn(call, asked.Receipt);
    }
    auto reply = WithParts<Server::BuyResponse>(call);
    reply.BuyCounts = call.Caller.BuyCounts;
    reply.Gacha = call.Caller.Gacha;
    reply.Notice = notice;
    return reply;
}

const GameFunction buy("/api/Buy", Buy);

}

}
