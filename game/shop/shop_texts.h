#pragma once

#include <string>

#include "game/data/models/shop.h"

// How long, how often and why not: what the shelves say of their goods.
namespace Orvane::ShopTexts {

std::string Remaining(DateTime end);                        // "残り 6日3時間"
std::string Limit(const Models::ShopItem& item, int left);  // "今週あと1つ"
std::string WhyNotForSale(const Models::ShopItem& item);    // sold out until when, or a pass that one has

}
