#pragma once

#include <vector>

#include "game/shop/shop_helper.h"

// Which shops have something new, or something that the player's points are enough for. What he has looked at is kept
// on the device: it is new again when it is sold anew, a pass with each season.
namespace Orvane::ShopBadges {

bool GetBadgeActive(const Models::ShopDetail& shop);
bool GetBadgeActive(const std::vector<ShopDetailPtr>& shops);  // any of them
bool ExistsBadgeToDisplay(const ShopHelper::Catalogues& catalogues);

void MarkRead(const Models::ShopDetail& shop);
// What the shop menu has no tab for: it counts as seen as soon as the menu is.
void MarkRestRead(const ShopHelper::Catalogues& catalogues);

}
