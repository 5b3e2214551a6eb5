/*
 * Turns the receipt of a payment into goods, orbs or both, once for a transaction. HandIn reads
 * the receipt and finds out whose it is; Deliver then looks for an earlier delivery, works out
 * what was bought, has Judge decide what of it can still be given, and makes up for the rest by
 * mail. The delivery is recorded last, together with its notice, which is what a repeated receipt
 * gets back. A buyer who isn't the caller is loaded, served through a Call of his own and saved
 * here.
 */
#include "service/game/payments.h"

#include <algorithm>
#include <functional>
#include <map>

#include "engine/core/text.h"
#include "game/rules/pass_tiers.h"
#include "game/rules/receipt.h"
#include "game/rules/shop.h"
#include "service/game/goods.h"
#include "service/game/growth.h"
#include "service/game/items.h"
#include "service/game/passes.h"

namespace service {

namespace {

// ---- What was paid for

struct Purchase {
    std::string Name;
    int Price = 0;                   // in yen
    const ShopItem* Item = nullptr;  // none if the shop doesn't know it any more
    DateTime Ordered;
};

// Several items may have the same price, and so the same product in the store: then the order tells which it was.
Purchase WhatWasBought(const Call& call, const std::string& productID)
{
    using Products = Models::PurchaseProductCatalogue;
    const auto products = call.Table<Products>().PurchaseProducts.All<&Products::MasterData::ProductID>(productID);
    if (products.empty()) throw Refusal::ReceiptNotAccepted;
    const auto order = call.Orders.LastOrder(call.Caller.ID, productID);
    // An order dated later than now counts as made now, and so does a payment without an order.
    Purchase bought{products[0].ProductName, products[0].Price, nullptr,
                    order ? std::min(order->Time, call.Now) : call.Now};
    const auto& items = call.Table<Models::ShopItemCatalogue>().ShopItems;
    if (order) bought.Item = items.Find(order->ItemID);
    // Without an order, or if its item has left the shop, the first item that is sold for this
    // product stands in.
    for (auto item = items.begin(); !bought.Item && item != items.end(); ++item) {
        const auto* price = PriceOf(call, *item);
        if (price && price->CostItemID == productID) bought.Item = &*item;
    }
    return bought;
}

// ---- What of it can be given

// From gold to black.
int PriceOfUpgrade(const Call& call, int otherwise)
{
    // The first item that holds the upgrade sets the price. If there is none, the caller's own
    // figure comes back; Judge passes the full price, so that nothing is left over then.
    for (const auto& item : call.Table<Models::ShopItemCatalogue>().ShopItems) {
        const auto* price = PriceOf(call, item);
        if (!price) continue;
        const auto contents = ContentsOf(call, item);
        const bool isIt = std::ranges::count(contents, ItemType::PassBlackOnly, &Models::ItemColumns::ItemType) > 0;
        if (isIt) return price->CostItemCount;
    }
    return otherwise;
}

// The two answers are independent: goods may be given and money still be left. YenLeft above zero
// comes with a text in Why, which MakeGood relies on.
struct Outcome {
    bool IsGiven = true;
    int YenLeft = 0;       // of the price, that has brought nothing
    const char* Why = "";  // "{0}" is what he has bought
};

Outcome Judge(Call& call, const Purchase& bought)
{
    if (!bought.Item) return {false, bought.Price, "「{0}」は、もうお届けできません。"};
    // The first pass that can't simply be given decides for the whole purchase. Contents that
    // belong to no pass never stand in the way.
    for (const auto& content : ContentsOf(call, *bought.Item)) {
        if (!Rules::IsPassContent(content.ItemType)) continue;
        const auto* pass = FindPass(call, Rules::PassTypeOf(content.ItemType), bought.Ordered);
        if (!pass) return {false, bought.Price, "「{0}」は、お届けする前に期間が終わりました。"};
        if (Rules::OfferOf(content.ItemType, *pass) == Rules::PassOffer::ForSale) continue;
        // He has gold and paid for gold and black together. If that cost 1500 yen and the upgrade
        // alone costs 900, he gets the goods and 600 yen are left for orbs.
        if (content.ItemType == ItemType::PassBlack && Rules::HighestRank(pass->Rank) == PassRank::Gold) {
            return {true, bought.Price - PriceOfUpgrade(call, bought.Price),
                    "「{0}」をお届けしました。\nゴールドの分は、すでにお持ちでした。"};
        }
        return {false, bought.Price, "「{0}」は、すでにお持ちでした。"};
    }
    return {};
}

// ---- What comes instead

// The largest packs first. What is left of the money then buys one of the smallest.
std::vector<AnyItem> OrbsFor(const Call& call, int yen)
{
    const auto isOrb = [](const auto& content) {
        return content.ItemType == ItemType::PaidOrb || content.ItemType == ItemType::FreeOrb;
    };
    // Sorted by price, the highest first. Of several packs with the same price the first in the
    // shop stays.
    std::map<int, std::span<const Models::ItemColumns>, std::greater<>> packs;
    for (const auto& item : call.Table<Models::ShopItemCatalogue>().ShopItems) {
        // Packs with a limit are left out, since the sum may take more of them than the limit
        // allows.
        const auto* price = item.LimitCount == Rules::NoLimit ? PriceOf(call, item) : nullptr;
        // The price is a divisor below, so it has to be at least 1.
        if (!price || price->CostItemCount < 1) continue;
        const auto contents = ContentsOf(call, item);
        if (std::ranges::all_of(contents, isOrb)) packs.emplace(price->CostItemCount, contents);
    }
    if (packs.empty()) throw Refusal::NotPossible;  // the payment waits in the store until there are orbs again
    std::vector<AnyItem> orbs;
    for (const auto& [price, contents] : packs) {
        const bool isSmallest = price == packs.rbegin()->first;
        // With packs at 1000, 300 and 120 yen, 1500 yen give one of the first and leave 500, then
        // one of the second and leave 200. The smallest goes in once, and once more for the last
        // 80 yen, so the rounding is in the player's favour.
        const int count = yen / price + (isSmallest && yen % price > 0 ? 1 : 0);
        yen %= price;
        for (const auto& content : contents) {
            if (count > 0) orbs.push_back(MakeItem(content.ItemType, "", content.ItemCount * count));
        }
    }
    return Gathered(orbs);
}

std::string MakeGood(Call& call, const Purchase& bought, const Outcome& outcome)
{
    const auto why = Format(outcome.Why, bought.Name) +
                     Format("\n¥{0}のお支払い分を、オーブでお届けします。", FormatNumber(outcome.YenLeft, "N0"));
    constexpr int days = 36525;  // nobody loses what he has paid for
    SendMail(call, "お支払い分のオーブ", why, OrbsFor(call, outcome.YenLeft), days);
    return why;
}

// ---- Once

std::string Deliver(Call& call, const Rules::Receipt& receipt)
{
    // This has to come before all else: the steps below change the player and would do so again.
    if (const auto told = call.Orders.FindDelivery(receipt.TransactionID)) return *told;
    const auto bought = WhatWasBought(call, receipt.ProductID);
    const auto outcome = Judge(call, bought);
    // IsGiven implies that there is an item, as Judge turns down a purchase without one first.
    if (outcome.IsGiven) GiveGoods(call, *bought.Item, 1);
    const auto notice = outcome.YenLeft > 0 ? MakeGood(call, bought, outcome) : "";
    // The full price counts as charged, even where orbs replace the goods.
    call.Caller.Status.AmountCharged += bought.Price;
    call.Orders.Deliver(call.Caller.ID, receipt.ProductID, bought.Item ? bought.Item->ID : "", receipt.TransactionID,
                        notice, call.Now);
    return notice;
}

void DeliverTo(Player& buyer, Call& call, const Rules::Receipt& receipt)
{
    // Goods, mail and the sum charged go to the Caller of a Call, so the buyer has to take that
    // place. The rest is shared with the call that brought the receipt.
    Call his{buyer,      call.Now,   call.Game,     call.Random, call.Players,
             call.Teams, call.Ranks, call.Accounts, call.Orders, call.Platform};
    SortCharacters(his);
    Deliver(his, receipt);
    Settle(his);
    call.Players.Save(buyer);
}

}

std::string HandIn(Call& call, const std::string& receiptText)
{
    const auto receipt = Rules::ReadReceipt(receiptText, call.Game.LocalStoreKey);
    // Without a transaction ID a second showing couldn't be told from the first.
    if (!receipt || receipt->TransactionID.empty()) throw Refusal::ReceiptNotAccepted;
    if (receipt->PlayerID == call.Caller.ID) return Deliver(call, *receipt);
    auto buyer = call.Players.Load(receipt->PlayerID);
    if (!buyer) throw Refusal::ReceiptNotAccepted;
    DeliverTo(*buyer, call, *receipt);
    // Whoever showed the receipt isn't the buyer, so he gets no notice; the buyer has it in his
    // mail.
    return "";
}

}
