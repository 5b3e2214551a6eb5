#pragma once

#include <optional>

#include "game/data/server/events.h"
#include "game/rules/bingo_card.h"
#include "game/ui/gift.h"

namespace Orvane {

namespace Models {
struct RouletteBingo;
}

// A section of the wheel, which is also a cell of the sheet, and what both give.
struct RouletteItem {
    int PositionNo = 0;  // 1 to 8
    int Prize = 0;       // its rank, 1 for the best
    Gift RewardItem;
};

// Everything that a sheet of a roulette bingo can give.
struct BingoSheet {
    BingoSheet() = default;
    BingoSheet(const Models::RouletteBingo& bingo, int sheetNo);

    int SheetNo = 0;                  // from 1
    std::vector<RouletteItem> Items;  // by their positions
    std::vector<Gift> LineRewards;    // for the first full line, the second and so on; the last one fills the sheet

    std::string SheetName() const { return "シート" + std::to_string(SheetNo); }
};

// What one draw has brought, turn by turn of the wheel.
struct RouletteResultData {
    struct Spin {
        int PositionNo = 0;
        Gift Prize;
        int PrizeRank = 0;
        bool IsCellOpen = false;  // by this turn; else it was open before
        std::vector<int> NewBingoLines;
        std::vector<Gift> BingoRewards;  // for these lines
    };
    std::vector<Spin> Spins;
    bool IsCompleteBingoSheet = false;
    std::optional<Gift> CompleteReward;
    bool AnyOverLimitItem = false;

    // Marks the cells on the card.
    static RouletteResultData Create(const Server::DrawRouletteResponse& reply, const BingoSheet& sheet,
                                     BingoCard& card);

    // What a player reads who doesn't wait for the wheel: the prizes from that turn on, the best first and each kind
    // once, then what lines and sheet give.
    std::vector<Gift> RewardsFrom(std::size_t spin) const;
};

}
