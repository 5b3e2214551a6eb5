/*
 * Shows a player his roulette bingo and draws on it for medals. Both calls look up the catalogue
 * row first and then the player's own record, which StateOf creates on first use. A draw rebuilds
 * the card from the stored positions, takes the medals, picks a section by weight and opens the
 * panel at its position. Rewards are gathered in the reply and given from there at the end, so the
 * device is told just what the player gets. A refusal after the medals are taken costs nothing,
 * because the player is saved only when the function has returned.
 */
#include <algorithm>

#include "engine/core/text.h"
#include "game/data/server/events.h"
#include "game/data/tables/event_tables.h"
#include "game/data/tables/roulette_tables.h"
#include "game/rules/bingo_card.h"
#include "game/rules/draw.h"
#include "service/game/game_function.h"
#include "service/game/items.h"
#include "service/game/period.h"

// The roulette bingo of a treasure hunt. The wheel has stopped before it begins to turn on the device.
namespace service {

namespace {

constexpr int lastLine = 8;  // fills the sheet, and is paid by that alone

const Models::RouletteBingo& Find(Call& call, const std::string& id)
{
    const auto* bingo = call.Table<Models::RouletteBingoCatalogue>().RouletteBingos.Find(id);
    if (!bingo) throw Refusal::NotUnderstood;
    return *bingo;
}

void CheckIsRunning(Call& call, const Models::RouletteBingo& bingo)
{
    // The hunt's event bears the bingo's ID with "RLB" replaced by "THE", so a bingo RLB01 can be
    // drawn on while an event THE01 runs.
    const auto hunt = Replace(bingo.ID, "RLB", "THE");
    const auto& events = call.Table<Models::EventMasterCatalogue>().DataList;
    const bool isRunning = std::ranges::any_of(events, [&](const auto& event) {
        return event.EventID == hunt && IsRunning(event.ID, event.StartDate, event.EndDate, call.Now);
    });
    if (!isRunning) throw Refusal::NotRunning;
}

UserRouletteBingo& StateOf(Call& call, const Models::RouletteBingo& bingo)
{
    auto& all = call.Caller.RouletteBingos;
    const auto found = std::ranges::find(all, bingo.ID, &UserRouletteBingo::ID);
    // Callers change the record through this reference, which leads into the player's own list. A
    // new one starts at 1 because SheetCount is the number of the sheet in play, not of those
    // finished.
    return found != all.end() ? *found : all.emplace_back(UserRouletteBingo{.ID = bingo.ID, .SheetCount = 1});
}

void PayMedals(Call& call, const Models::RouletteBingo& bingo)
{
    int& medals = CountOf(call.Caller.TreHun, bingo.RouletteItemID);
    if (medals < bingo.RouletteItemCount) throw Refusal::TooFewItems;
    medals -= bingo.RouletteItemCount;
}

const Models::RouletteTable& Spin(Call& call, const Models::RouletteBingoSheet& sheet)
{
    const auto sections = call.Table<Models::RouletteTableCatalogue>().GetTablesById(sheet.RouletteTableID);
    std::vector<int> weights;
    // Keeps the order of the sections, since the drawn index is used for both lists.
    for (const auto* section : sections) weights.push_back(section->Weight);
    const int drawn = Rules::Draw(call.Random, weights);
    // Has to come before the cast below, where -1 would become a huge index.
    if (drawn < 0) throw Refusal::NotPossible;
    return *sections[static_cast<std::size_t>(drawn)];
}

Server::GetRouletteBingoResponse GetRouletteBingo(Call& call, const Server::GetRouletteBingoRequest& asked)
{
    Server::GetRouletteBingoResponse reply;
    // Works outside the running time as well, as only a draw checks that.
    reply.RouletteBingo = StateOf(call, Find(call, asked.RouletteBingoID));
    return reply;
}

Server::DrawRouletteResponse DrawRoulette(Call& call, const Server::DrawRouletteRequest& asked)
{
    const auto& bingo = Find(call, asked.RouletteBingoID);
    CheckIsRunning(call, bingo);
    auto& state = StateOf(call, bingo);
    BingoCard card(RouletteBingoExtensions::CellsOf(state.OpenedPanelPositions));
    const auto* sheet = call.Table<Models::RouletteBingoSheetCatalogue>().GetSheetByRouletteBingoIDAndSheetNo(
        bingo.ID, state.SheetCount);
    // A full last sheet is never cleared, so it ends up here. The check stands before the payment
    // and the draw.
    if (!sheet || card.CloseCellCount() == 0) throw Refusal::NotPossible;
    PayMedals(call, bingo);

    const auto& prize = Spin(call, *sheet);
    Server::DrawRouletteResponse reply;
    reply.PanelRewards = {{prize.PositionNo, MakeItem(prize.ItemType, prize.ItemID, prize.ItemCount)}};
    ++state.DrawCount;

    // Must be read before the cell is opened, as the rewards below are for the difference.
    const int before = card.BingoCount();
    std::vector<int> lines;
    // If no cell is opened, the position isn't noted again, but the panel's prize is still given.
    if (card.TryOpenCell(RouletteBingoExtensions::PositionNoToBingoIndex(prize.PositionNo), lines)) {
        state.OpenedPanelPositions.push_back(prize.PositionNo);
    }
    state.OpenedBingoLineCount = card.BingoCount();
    for (const auto* row : call.Table<Models::BingoTableCatalogue>().GeTablesByID(sheet->BingoTableID)) {
        // One cell can finish several lines: from 5 to 8 lines, the rows for 6, 7 and 8 are paid.
        if (row->Line <= before || row->Line > card.BingoCount()) continue;
        reply.BingoRewards.emplace_back(row->Line, MakeItem(row->ItemType, row->ItemID, row->ItemCount));
    }
    reply.IsComplete = card.BingoCount() == lastLine;
    // Turns to the next sheet only if there is one; the last stays full.
    if (reply.IsComplete && state.SheetCount < bingo.SheetCount) {
        ++state.SheetCount;
        state.OpenedPanelPositions.clear();
        state.OpenedBingoLineCount = 0;
    }
    // Copied after the turn, so the device gets the new, empty sheet and learns from IsComplete
    // that the old one is done.
    reply.RouletteBingo = state;

    for (const auto* rewards : {&reply.PanelRewards, &reply.BingoRewards}) {
        for (const auto& [place, item] : *rewards) Give(call, item);
    }
    FillParts(call, reply);
    return reply;
}

const GameFunction getRouletteBingo("/api/GetRouletteBingo", GetRouletteBingo, GameFunction::Kind::Question);
const GameFunction drawRoulette("/api/DrawRoulette", DrawRoulette);

}

}
