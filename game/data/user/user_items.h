#pragma once

#include <string>

#include "framework/names.h"

// What the player has in his purse and his bags.
namespace Orvane {

struct UserOrb {
    int Paid = 0;
    int Bonus = 0;
    int Free = 0;

    int Total() const { return Paid + Bonus + Free; }
    int FreeTotal() const { return Bonus + Free; }
};

struct UserTokenRecover {
    int Paid = 0;
    int Free = 0;

    int Total() const { return Paid + Free; }
};

struct UserCount {
    std::string ID;
    int Count = 0;
};

using UserMaterial = UserCount;
using UserTreasureHunter = UserCount;
using UserGachaTicket = UserCount;
using UserScoutTicket = UserCount;
using UserBuyCount = UserCount;  // how often a shop item was bought

}
