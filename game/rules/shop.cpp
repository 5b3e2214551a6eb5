/*
 * Answers what a player can still buy, what he holds to pay with and how a pass is offered to him,
 * and applies a bought pass. OfferOf and Unlock work on the same two fields, Rank and Boostable,
 * so what Unlock sets decides what OfferOf says next. Everything but Unlock only reads.
 */
#include "game/rules/shop.h"

#include <algorithm>

#include "game/data/user/user_data.h"
#include "game/rules/pass_tiers.h"

namespace Orvane::Rules {

namespace {

// An id without an entry counts as 0.
int CountIn(const std::vector<UserCount>& counts, const std::string& id)
{
    const auto found = std::ranges::find(counts, id, &UserCount::ID);
    return found == counts.end() ? 0 : found->Count;
}

}

// NoLimit is negative, so it must be handled before the max, which would turn it into 0. A limit
// of 3 with 5 bought leaves 0.
int LeftToBuy(int limitCount, int bought) { return limitCount == NoLimit ? NoLimit : std::max(limitCount - bought, 0); }

int BoughtCount(const UserData& player, const std::string& itemID) { return CountIn(player.BuyCounts, itemID); }

std::int64_t HeldFor(const UserData& player, ItemType cost, const std::string& id)
{
    switch (cost) {
        case ItemType::FreeOrb:
            return player.Orb.Total();
        case ItemType::PaidOrb:
            return player.Orb.Paid;
        case ItemType::G:
            return player.Status.G;
        case ItemType::MaterialItem:
            return CountIn(player.Materials, id);
        case ItemType::TreHun:
            return CountIn(player.TreHun, id);
        case ItemType::ScoutTicket:
            return CountIn(player.ScoutTickets, id);
        case ItemType::TokenRecoverItem:
            return player.TokenRecover.Total();
        // Looked up with find, as the player is const and a missing id must not add an entry.
        case ItemType::LimitPoint: {
            const auto found = player.Gacha.LimitPoint.find(id);
            return found == player.Gacha.LimitPoint.end() ? 0 : found->second;
        }
        // Any other type counts as not held, so nothing can be paid with it.
        default:
            return 0;
    }
}

// An empty result means no limit, not a limit of 0; callers have to tell the two apart.
std::optional<int> MonthlyLimit(AgeZone age)
{
    if (age == AgeZone::U15) return 5000;
    if (age == AgeZone::U19) return 20000;
    return std::nullopt;
}

bool IsPassContent(ItemType type) { return IsPass(type) || type == ItemType::PassEventBoost; }

// Whatever isn't of an event falls to Normal, even what is no pass at all. Ask IsPassContent first
// where that matters.
Models::SeasonPassType PassTypeOf(ItemType type)
{
    const bool isEvent = type == ItemType::PassEvent || type == ItemType::PassEventBoost;
    return isEvent ? Models::SeasonPassType::Event : Models::SeasonPassType::Normal;
}

// Normal is offered both PassGold and PassBlack. Gold sees PassGold as owned and can only move up
// through PassBlackOnly, while PassBlack is hidden. With Black, PassBlack is owned and the other
// two are hidden.
PassOffer OfferOf(ItemType type, const UserPass& pass)
{
    const auto rank = HighestRank(pass.Rank);
    switch (type) {
        case ItemType::PassGold:
            return rank == PassRank::Normal ? PassOffer::ForSale
                   : rank == PassRank::Gold ? PassOffer::Owned
                                            : PassOffer::Hidden;
        case ItemType::PassBlack:
            return rank == PassRank::Normal  ? PassOffer::ForSale
                   : rank == PassRank::Black ? PassOffer::Owned
                                             : PassOffer::Hidden;
        case ItemType::PassBlackOnly:
            return rank == PassRank::Gold ? PassOffer::ForSale : PassOffer::Hidden;
        case ItemType::PassEvent:
            return rank == PassRank::Normal ? PassOffer::ForSale : PassOffer::Owned;
        // The boost depends on its own flag and not on the rank.
        case ItemType::PassEventBoost:
            return pass.Boostable ? PassOffer::Owned : PassOffer::ForSale;
        default:
            return PassOffer::Owned;
    }
}

// Flags are added and none is removed: Gold and then PassBlackOnly leaves both set, which
// HighestRank reads as Black. Repeating a call changes nothing, and other types are ignored.
void Unlock(ItemType type, UserPass& pass)
{
    const auto add = [&](PassRank flag) {
        pass.Rank = static_cast<PassRank>(static_cast<int>(pass.Rank) | static_cast<int>(flag));
    };
    if (type == ItemType::PassGold || type == ItemType::PassEvent) add(PassRank::Gold);
    if (type == ItemType::PassBlack || type == ItemType::PassBlackOnly) add(PassRank::Black);
    if (type == ItemType::PassEventBoost) pass.Boostable = true;
}

}
