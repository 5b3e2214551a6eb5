#pragma once

#include <string>

namespace Orvane {

// What a player earns more because his party is stronger than those that he takes along.
struct MultiMatchingBonus {
    MultiMatchingBonus(int totalSubCP, const std::string& questID);

    float BonusRate = 0;
    int BonusDrop = 0;

    bool HasBonus() const { return BonusRate > 1 || BonusDrop > 0; }
};

}
