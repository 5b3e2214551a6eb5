#pragma once

#include "game/run/objects/gimmick.h"

namespace Orvane {

ENUM(CoinType, Normal = 0, Red = 1)

class CoinTrap final : public RewardGimmick {
private:
    void OnGet() override;

    Orvane::CoinType CoinType = Orvane::CoinType::Normal;
};

}
