#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "game/data/item.h"
#include "game/data/master_types.h"
#include "game/data/user/user_status.h"

namespace Orvane {
struct UserData;
struct UserPass;
}

// What is for sale to whom. The game shows it, the services hold to it.
namespace Orvane::Rules {

inline constexpr int NoLimit = -1;

// How often the player may still buy an item: NoLimit, or 0 and more.
int LeftToBuy(int limitCount, int bought);
int BoughtCount(const UserData& player, const std::string& itemID);

// What the player has of something that shops take. Bought orbs are good for everything, free ones don't pay where
// bought ones are asked for.
std::int64_t HeldFor(const UserData& player, ItemType cost, const std::string& id);

// How much money a player of this age may spend in a month, in yen; none for a grown-up.
std::optional<int> MonthlyLimit(AgeZone age);

// ---- Passes

// A pass in the shop: whether it is there at all, and whether the player still lacks it.
enum class PassOffer { Hidden, Owned, ForSale };

bool IsPassContent(ItemType type);                 // what changes a pass, the boost as well
Models::SeasonPassType PassTypeOf(ItemType type);  // which of the running passes
PassOffer OfferOf(ItemType type, const UserPass& pass);
void Unlock(ItemType type, UserPass& pass);  // once it is paid for

}
