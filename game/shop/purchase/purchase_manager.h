#pragma once

#include <string>

#include "engine/rx/stream.h"
#include "game/data/models/shop.h"

// The one way in which the game buys anything from its shop. What costs money goes through five steps, and a purchase
// that was cut off after any of them goes on with the next when home starts anew:
//
// 1. The services take the order, or tell why they don't.
// 2. The device's store takes the money.
// 3. The services check its receipt and give the goods, once for each payment. Where that isn't possible any more, they
//    send orbs for the same money, and the player reads why.
// 4. The store hears that the purchase is finished.
// 5. The player's data is as the services have it.
namespace Orvane::PurchaseManager {

Stream<Unit> Initialize();  // opens the device's store; one that can't be opened is no error until somebody pays

// Yields whether something went to the mail box because the bags were full. What fails was told to the player.
Stream<bool> BuyShopItem(const std::string& shopID, const Models::ShopItemPtr& shopItem, int count);

Stream<Unit> ProcessPendingOrder();  // finishes what is paid and not delivered

}
