#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "framework/names.h"

namespace Orvane {

namespace Models {
struct LoginBonusDetail;
}

// The login bonuses that the next home screen shows, each with the day that the player has reached in it. The server
// has paid them already; this device remembers which day it has shown last.
class LoginBonusData {
public:
    struct Bonus {
        std::shared_ptr<const Models::LoginBonusDetail> Detail;
        std::uint32_t Index = 0;  // from 1
    };
    std::vector<Bonus> UserLoginBonus;

    bool CanShowLoginBonus(const Models::LoginBonusDetail& bonus, std::uint32_t index) const;
    void SetReceivedLoginBonus(const std::string& id) const;  // it has been shown
    void ClearLoginBonus();                                   // the dialog has closed
};

}
