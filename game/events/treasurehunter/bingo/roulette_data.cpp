/*
 * Turns table rows and the server's reply into what the roulette bingo shows. A BingoSheet
 * collects the sections and line rewards of one sheet from three catalogues. Create then matches a
 * reply with that sheet and the card, turn by turn, and RewardsFrom sums up the turns not yet
 * seen.
 */
#include "game/events/treasurehunter/bingo/roulette_data.h"

#include <algorithm>

#include "framework/core/exceptions.h"
#include "game/data/master_helper.h"
#include "game/data/tables/roulette_tables.h"

namespace Orvane {

namespace {

// Such rows are meant for characters if their kind is none.
Gift GiftOf(ItemType type, const std::string& id, int count)
{
    return {.Type = type == ItemType::NoneItem ? ItemType::Character : type, .ID = id, .Count = count};
}

// Lines are numbered by how many are full, not by where they lie on the card. A line without a
// reward in the reply throws, so the player is never told less than the lines promise.
Gift RewardFor(int line, const Server::DrawRouletteResponse& reply)
{
    const auto found = std::ranges::find(reply.BingoRewards, line, [](const auto& reward) { return reward.first; });
    if (found == reply.BingoRewards.end()) throw KeyNotFoundException("no reward for line " + std::to_string(line));
    return Gift::Of(*found->second);
}

}

BingoSheet::BingoSheet(const Models::RouletteBingo& bingo, int sheetNo) : SheetNo(sheetNo)
{
    const auto* sheet = MasterHelper::GetMaster<Models::RouletteBingoSheetCatalogue>("RBSCatalogue")
                            ->GetSheetByRouletteBingoIDAndSheetNo(bingo.ID, sheetNo);
    if (!sheet) throw KeyNotFoundException(bingo.ID + " has no sheet " + std::to_string(sheetNo));
    const auto sections = MasterHelper::GetMaster<Models::RouletteTableCatalogue>("RLTCatalogue");
    for (const auto* row : sections->GetTablesById(sheet->RouletteTableID)) {
        Items.push_back({row->PositionNo, row->Prize, GiftOf(row->ItemType, row->ItemID, row->ItemCount)});
    }
    const auto lines = MasterHelper::GetMaster<Models::BingoTableCatalogue>("BNTCatalogue");
    for (const auto* row : lines->GeTablesByID(sheet->BingoTableID)) {
        LineRewards.push_back(GiftOf(row->ItemType, row->ItemID, row->ItemCount));
    }
}

RouletteResultData RouletteResultData::Create(const Server::DrawRouletteResponse& reply, const BingoSheet& sheet,
                                              BingoCard& card)
{
    constexpr int lastLine = 8;  // it fills the sheet, and that is paid instead
    RouletteResultData result;
    result.IsCompleteBingoSheet = reply.IsComplete;
    result.AnyOverLimitItem = reply.AnyOverLimitItem;
    // Has to be read before the loop, which opens cells on this same card.
    int line = card.BingoCount();
    for (const auto& [position, reward] : reply.PanelRewards) {
        Spin spin{.PositionNo = position, .Prize = Gift::Of(*reward)};
        // The rank is needed just for sorting in RewardsFrom; a position that the sheet doesn't
        // have keeps rank 0.
        const auto item = std::ranges::find(sheet.Items, position, &RouletteItem::PositionNo);
        if (item != sheet.Items.end()) spin.PrizeRank = item->Prize;
        const int cell = RouletteBingoExtensions::PositionNoToBingoIndex(position);
        spin.IsCellOpen = card.TryOpenCell(cell, spin.NewBingoLines);
        for (std::size_t i = 0; i < spin.NewBingoLines.size(); ++i) {
            // If five lines were full and this turn fills three more, line becomes 6, 7 and 8. The
            // first two are paid here, the eighth below as CompleteReward.
            if (++line < lastLine) spin.BingoRewards.push_back(RewardFor(line, reply));
        }
        result.Spins.push_back(std::move(spin));
    }
    if (reply.IsComplete) result.CompleteReward = RewardFor(lastLine, reply);
    return result;
}

std::vector<Gift> RouletteResultData::RewardsFrom(std::size_t first) const
{
    // A first beyond the last turn is cut to the end and leaves no turns, but CompleteReward is
    // still added.
    std::vector<Spin> rest(Spins.begin() + static_cast<std::ptrdiff_t>(std::min(first, Spins.size())), Spins.end());
    std::vector<Gift> rewards;
    std::vector<Gift> ofLines;
    // Gathered before the sorting, so that line rewards keep the order in which they were won.
    for (const auto& spin : rest) std::ranges::copy(spin.BingoRewards, std::back_inserter(ofLines));
    std::ranges::stable_sort(rest, {}, &Spin::PrizeRank);
    // Turns that bring A x1 of rank 3, B x2 of rank 1 and A x1 again come out as B x2, A x2. Line
    // rewards are added later and not merged.
    for (const auto& spin : rest) {
        const auto same = std::ranges::find_if(
            rewards, [&](const Gift& gift) { return gift.Type == spin.Prize.Type && gift.ID == spin.Prize.ID; });
        if (same == rewards.end()) {
            rewards.push_back(spin.Prize);
        } else {
            same->Count += spin.Prize.Count;
        }
    }
    std::ranges::copy(ofLines, std::back_inserter(rewards));
    if (CompleteReward) rewards.push_back(*CompleteReward);
    return rewards;
}

}
