/*
 * Compares what the current user holds with what a shop exchange costs, and works out how often an
 * item can be exchanged.
 */
#include "game/shop/exchange_cost.h"

#include <algorithm>

#include "game/rules/shop.h"
#include "game/state/gv.h"

namespace Orvane::ExchangeCost {

const std::string& IDOf(const Cost& cost)
{
    return cost.ItemType == ItemType::LimitPoint ? cost.LimitPointID : cost.ID;
}

std::int64_t PossessionAmount(const Cost& cost)
{
    return Rules::HeldFor(gv::Instance().CurrentUser, cost.ItemType, IDOf(cost));
}

bool IsEnoughCost(const std::vector<Cost>& costs, int count)
{
    return std::ranges::all_of(costs, [count](const Cost& cost) {
        // Multiplied in 64 bits, as a price times count can exceed an int.
        return cost.ItemType == ItemType::Money || PossessionAmount(cost) >= std::int64_t{cost.Count} * count;
    });
}

int MaxExchangeCount(const Models::ShopItem& item)
{
    constexpr int most = 99999;  // that the server takes at once
    const int left = Rules::LeftToBuy(item.LimitCount, Rules::BoughtCount(gv::Instance().CurrentUser, item.ID));
    std::int64_t count = left == Rules::NoLimit ? most : std::min(left, most);
    for (const auto& cost : item.ShopItemCost.Parameters) {
        // The scarcest cost decides: 250 held at 100 each allow 2, even if 5 are left to buy. A
        // cost of 0 would divide by zero.
        if (cost.Count > 0) count = std::min(count, PossessionAmount(cost) / cost.Count);
    }
    return static_cast<int>(count);
}

}
