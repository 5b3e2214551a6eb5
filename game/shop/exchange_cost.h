#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "game/data/models/shop.h"

// What the player has of what a shop item costs, and how often that is enough.
namespace Orvane::ExchangeCost {

using Cost = Models::ShopItemCost::ItemCost;

const std::string& IDOf(const Cost& cost);  // of what is spent; of points, their gacha
std::int64_t PossessionAmount(const Cost& cost);
bool IsEnoughCost(const std::vector<Cost>& costs, int count = 1);  // money is never short

// As often as the price and the limit allow; 0 if not even once.
int MaxExchangeCount(const Models::ShopItem& item);

}
