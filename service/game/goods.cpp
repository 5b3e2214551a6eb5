/*
 * Reads what a shop item costs and holds, and hands out its contents. Catalogue rows have a fixed
 * set of columns and an Index that says how many of them count, which Counting applies for costs
 * and contents alike. GiveGoods takes no payment; that is up to its caller.
 */
#include "service/game/goods.h"

#include <algorithm>
#include <limits>

#include "game/rules/shop.h"
#include "service/game/growth.h"
#include "service/game/items.h"
#include "service/game/passes.h"

namespace service {

namespace {

template<class Columns> auto Counting(const Columns& columns, int index)
{
    // Of 5 columns, an Index of 9 gives all 5 and one of -1 gives none. The span points into the
    // row and copies nothing.
    return std::span(columns.begin(), static_cast<std::size_t>(std::clamp<int>(index, 0, std::size(columns))));
}

void GiveContent(Call& call, const Models::ItemColumns& content, int count)
{
    if (Rules::IsPassContent(content.ItemType)) {
        // A pass is unlocked once, whatever the count.
        return Rules::Unlock(content.ItemType, FindPass(call, Rules::PassTypeOf(content.ItemType)).State);
    }
    // Multiplied in 64 bits: 100,000 items times 30,000 would be 3,000,000,000, too many for an
    // int, and is refused.
    const auto total = std::int64_t{content.ItemCount} * count;
    if (total > std::numeric_limits<int>::max()) throw Refusal::NotPossible;
    if (content.ItemType != ItemType::Character) {
        return Give(call, MakeItem(content.ItemType, content.ItemID, static_cast<int>(total)));
    }
    for (std::int64_t i = 0; i < total; ++i) GiveCharacter(call, content.ItemID);
}

}

std::span<const Cost> CostsOf(const Call& call, const ShopItem& item)
{
    const auto* row = call.Table<Models::ShopItemCostCatalogue>().GetMaster(item.CostID);
    // An item without a cost column is refused rather than given for nothing.
    if (!row || row->Index < 1) throw Refusal::NotPossible;
    return Counting(row->Costs, row->Index);
}

std::span<const Models::ItemColumns> ContentsOf(const Call& call, const ShopItem& item)
{
    const auto* row = call.Table<Models::ShopItemDetailCatalogue>().GetMaster(item.ItemGroupID);
    if (!row) throw Refusal::NotPossible;
    return Counting(row->Contents, row->Index);
}

const Cost* PriceOf(const Call& call, const ShopItem& item)
{
    const auto* row = call.Table<Models::ShopItemCostCatalogue>().GetMaster(item.CostID);
    // Unlike CostsOf, this doesn't refuse: null means that the item has no price in money.
    if (!row) return nullptr;
    const auto costs = Counting(row->Costs, row->Index);
    const auto money = std::ranges::find(costs, ItemType::Money, &Cost::CostItemType);
    return money == costs.end() ? nullptr : &*money;
}

void GiveGoods(Call& call, const ShopItem& item, int count)
{
    for (const auto& content : ContentsOf(call, item)) GiveContent(call, content, count);
    // Adds the number bought, not the number of items inside.
    CountOf(call.Caller.BuyCounts, item.ID) += count;
}

}
