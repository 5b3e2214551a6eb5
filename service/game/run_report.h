#pragma once

#include <algorithm>

#include "game/data/server/run.h"
#include "game/rules/limits.h"
#include "service/game/event_of_quest.h"

namespace service {

inline constexpr int timeLimit = 100 * Rules::LongestRun;  // in hundredths of a second, as a run's report counts

// A run that has ended, as far as the device is believed. Nobody else has seen it, so all that it tells is cut to what
// a run of that length could bring.
struct RunReport {
    const QuestRow& Quest;
    const EventRow* Event;  // in which it began, whenever it is told; none on an everyday quest
    RunTicket Ticket;
    Server::QuestData Told;
    int Seconds;
    DateTime LastCleared;  // before this run

    bool IsCleared() const { return Told.ClearTime >= 0; }
    bool IsRewarded() const { return IsCleared() && Ticket.IsPaid; }
    int MostDefeats() const { return Seconds * 3; }
    int MostTreasures() const { return Seconds; }
    int MostRushes() const { return Seconds / 10; }  // the best hands had one in 26
    int EventPercent() const;                        // what the party is worth more in this event
};

RunReport Believe(Call& call, const RunTicket& ticket, Server::QuestData told);

// Cuts the counts so that they come to no more than this together.
template<class Counts> void CutSum(Counts&& counts, int most)
{
    for (int& count : counts) {
        count = std::clamp(count, 0, most);
        most -= count;
    }
}

std::vector<std::string> BossesOf(Call& call, const QuestRow& quest);

}
