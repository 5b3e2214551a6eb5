#pragma once

#include <string>

#include "framework/app/behaviour.h"

namespace Orvane {

// Below a boss: as long as it is there when a rush begins, each blow of that counts so many times, and
// its call says so.
class RushGift final : public BrindleBehaviour {
public:
    std::string Sign() const;  // ×1.5
    std::string Called() const { return Call + " " + Sign() + "！"; }

    float Times = 1;

private:
    std::string Call;
};

}
