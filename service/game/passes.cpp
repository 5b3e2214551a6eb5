/*
 * Finds the passes that run at a given time and keeps the player's entry for them. A row that is
 * found goes through Open, which adds a missing entry and brings it up to the present tables. What
 * comes back refers to that entry itself, so a write to State changes the player. New points go
 * through SetPoints, so that the tier position follows them.
 */
#include "service/game/passes.h"

#include <algorithm>

#include "service/game/period.h"

namespace service {

namespace {

using PassRow = Models::SeasonPassMasterCatalogue::MasterData;

bool Runs(const PassRow& row, DateTime now) { return IsRunning(row.ID, row.StartDate, row.EndDate, now); }

RunningPass Open(Call& call, const PassRow& row)
{
    auto& passes = call.Caller.Passes;
    auto pass = std::ranges::find(passes, row.ID, &UserPass::ID);
    if (pass == passes.end()) pass = passes.insert(pass, {.ID = row.ID});
    auto tiers = Rules::TiersOf(row.ID, call.Game.Tables);
    // A new entry gets its three places here, before anyone reads them by index.
    pass->ReceivedTierPosition.resize(3);
    // The repeated reward counts from the last tier on. A later table may have moved that.
    pass->RepeatPassPoint =
        std::max(pass->RepeatPassPoint, Rules::PointsToTier(tiers, static_cast<int>(tiers.Points.size())));
    return {*pass, row, std::move(tiers)};
}

// If several rows of the type run at once, the first in the table counts.
const PassRow* FindRow(Call& call, Models::SeasonPassType type, DateTime now)
{
    const auto& rows = call.Table<Models::SeasonPassMasterCatalogue>().SeasonPasses;
    const auto found =
        std::ranges::find_if(rows, [&](const PassRow& row) { return row.PassType == type && Runs(row, now); });
    return found == rows.end() ? nullptr : &*found;
}

}

void RenewPasses(Call& call)
{
    for (const auto& row : call.Table<Models::SeasonPassMasterCatalogue>().SeasonPasses) {
        if (Runs(row, call.Now)) Open(call, row);
    }
}

RunningPass FindPass(Call& call, const std::string& id)
{
    const auto* row = call.Table<Models::SeasonPassMasterCatalogue>().SeasonPasses.Find(id);
    if (!row) throw Refusal::NotUnderstood;
    if (!Runs(*row, call.Now)) throw Refusal::NotRunning;
    return Open(call, *row);
}

RunningPass FindPass(Call& call, Models::SeasonPassType type)
{
    const auto* row = FindRow(call, type, call.Now);
    if (!row) throw Refusal::NotRunning;
    return Open(call, *row);
}

const UserPass* FindPass(Call& call, Models::SeasonPassType type, DateTime then)
{
    const auto* row = FindRow(call, type, then);
    // The address is that of the entry in the player's list, so it outlives the RunningPass made
    // here.
    return row && Runs(*row, call.Now) ? &Open(call, *row).State : nullptr;
}

void SetPoints(const RunningPass& pass, int points)
{
    pass.State.PassPoint = points;
    pass.State.CurrentTierPosition = Rules::TierOf(pass.Tiers, points);
}

void AddPassPoints(Call& call, Models::SeasonPassType type, int points)
{
    // Zero or fewer points end here, before an entry is opened.
    const auto* row = points > 0 ? FindRow(call, type, call.Now) : nullptr;
    if (!row) return;
    const auto pass = Open(call, *row);
    SetPoints(pass, pass.State.PassPoint + points);
}

}
