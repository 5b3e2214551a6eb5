/*
 * Shows a stretch of the ranking for the tower event that is running now, either from the top or
 * around the caller. Without such an event it refuses; a caller who has no rank yet gets an empty
 * list.
 */
#include <algorithm>

#include "game/data/server/events.h"
#include "game/data/tables/event_tables.h"
#include "service/game/game_function.h"
#include "service/game/period.h"

namespace service {

namespace {

constexpr int listed = 50;

// The player stands in the middle, as far as there is somebody before him.
int FirstAround(int rank) { return std::max(rank - listed / 2, 1); }

Server::GetTowerRankingResponse GetTowerRanking(Call& call, const Server::GetTowerRankingRequest& asked)
{
    const auto& events = call.Table<Models::EventMasterCatalogue>().DataList;
    // Should several tower events run at once, the first in the table counts.
    const auto event = std::ranges::find_if(events, [&](const auto& row) {
        return row.EventType == Models::GameEventType::TrialTower &&
               IsRunning(row.ID, row.StartDate, row.EndDate, call.Now);
    });
    if (event == events.end()) throw Refusal::NotRunning;

    const auto ranking = RankingOf(event->ID, asked.RankingType);
    Server::GetTowerRankingResponse reply;
    if (asked.ListType == Server::ListType::Top50) {
        reply.Ranking = call.Ranks.List(ranking, 1, listed);
    } else if (const int rank = call.Ranks.Look(ranking, call.Caller.ID).Rank; rank > 0) {
        // Rank 100 starts the list at 75, with 25 players before him; rank 10 would start at -15
        // and is held at 1.
        reply.Ranking = call.Ranks.List(ranking, FirstAround(rank), listed);
    }
    return reply;
}

const GameFunction getTowerRanking("/api/GetTowerRanking", GetTowerRanking, GameFunction::Kind::Question);

}

}
