/*
 * Buys what a growth board panel lacks from one shop, beginning with what those goods cost.
 * MakeWhatLacks goes through the needs of the panel, and Make reckons what is missing and calls
 * itself for each cost that isn't gold. The Buy request goes out last, when all costs are covered.
 */
#include "tools/month/stonecutter.h"

#include <algorithm>

#include "game/data/server/functions.h"
#include "game/data/tables/shop_tables.h"

namespace tools {

using namespace Orvane;

namespace {

using Offer = Models::ShopItemCatalogue::MasterData;

constexpr const char* Stonecutter = "SHP15";

const Offer* OfferOf(const Account& account, const std::string& id)
{
    const auto& offers = account.Table<Models::ShopItemCatalogue>().ShopItems;
    const auto found = std::ranges::find_if(offers, [&](const auto& offer) {
        return offer.ShopID == Stonecutter &&
               account.Table<Models::ShopItemDetailCatalogue>().GetMaster(offer.ItemGroupID)->Contents[0].ItemID == id;
    });
    return found == offers.end() ? nullptr : &*found;
}

std::vector<Models::ShopItemCostCatalogue::Cost> CostsOf(const Account& account, const Offer& offer)
{
    const auto& row = *account.Table<Models::ShopItemCostCatalogue>().GetMaster(offer.CostID);
    // Only the first Index entries count as costs.
    return {row.Costs.begin(), row.Costs.begin() + row.Index};
}

// So that he holds that many of it; the smaller ones that this takes are made first. False if it can't be.
bool Make(Account& account, const std::string& id, int count, const Goods& kept)
{
    const int missing = count - account.Held(id);
    if (missing <= 0) return true;
    const auto* offer = OfferOf(account, id);
    if (!offer) return false;
    for (const auto& [type, coin, price] : CostsOf(account, *offer)) {
        const bool isGold = type == ItemType::G;
        // What is to be kept comes on top of the price: with 2 held of 5 wanted, at 3 coins each
        // and 4 coins kept, it is 3 * 3 + 4 = 13 coins.
        const int needed = missing * price + static_cast<int>(CountOf(kept, isGold ? Gold : account.NameOf(coin)));
        // Gold can't be made, so it is only checked. Smaller ones already bought stay bought if a
        // later cost fails.
        if (isGold ? account.Data().Status.G < needed : !Make(account, coin, needed, kept)) return false;
    }
    const Server::BuyRequest order{.ShopID = offer->ShopID, .ItemID = offer->ID, .Count = missing};
    return bool(account.Ask<Server::BuyResponse>("Buy", order));
}

}

void MakeWhatLacks(Account& account, const Models::PanelDetail& panel, const Goods& kept)
{
    const auto* condition =
        account.Table<Models::CharacterGrowthBoardMaterial>().GetCondition(panel.ConditionMaterialsID);
    if (!condition) return;
    for (const auto& need : condition->GetMaterials()) {
        // Paying for the panel has to leave what is kept of this, too.
        const auto left = static_cast<int>(CountOf(kept, account.NameOf(need.ID)));
        if (!Make(account, need.ID, need.NeedCount + left, kept)) return;
    }
}

}
