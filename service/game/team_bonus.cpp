#include "service/game/team_bonus.h"

#include <algorithm>
#include <cstdlib>
#include <set>

#include "game/data/tables/character_tables.h"
#include "game/rules/character_stats.h"
#include "game/rules/team_bonus.h"

namespace service {

namespace {

int PowerOf(Call& call, const Player& player, const std::vector<std::string>& party)
{
    int power = 0;
    for (const auto& owned : player.Characters) {
        const auto* row = call.Table<Models::CharacterCatalogue>().GetCharacter(owned->ID);
        if (!row || !std::ranges::count(party, owned->ID)) continue;
        power += Rules::CombatPower(*owned, Rules::WorthOf(*row, call.Game.Tables));
    }
    return power;
}

// The device may name whom it likes. Who has run along is still on his way as far as the services know, or has come to
// the goal since. A slow connection makes somebody set out a little later than the others.
bool HasRunAlong(const Player& other, const RunTicket& ticket)
{
    constexpr auto mostApart = 2 * 60 * TimeSpan::TicksPerSecond;
    const auto& run = other.Notes.Run;
    if (run && run->QuestID == ticket.QuestID && std::abs((run->Since - ticket.Since).Ticks()) <= mostApart)
        return true;
    const auto record = other.Quest.QuestRecords.find(ticket.QuestID);
    return record != other.Quest.QuestRecords.end() && record->second.LatestSuccededTimeStamp >= ticket.Since;
}

}

const Models::MultiBonusData* TeamBonusOf(Call& call, const RunReport& run)
{
    const auto& told = run.Told;
    const int own = PowerOf(call, call.Caller, run.Ticket.Party);
    int gap = 0;
    int others = 0;
    const std::set<std::string> members(told.TeamMemberUserIDs.begin(), told.TeamMemberUserIDs.end());  // each once
    for (const auto& id : members) {
        const auto other =
            id == call.Caller.ID || others == told.TeamMemberCount ? std::nullopt : call.Players.Load(id);
        if (!other || !HasRunAlong(*other, run.Ticket)) continue;
        ++others;
        gap += own - PowerOf(call, *other, other->Parties.Groups.at(other->Parties.Selected).CharacterIDs);
    }
    return others == 0 ? nullptr : Rules::TeamBonus(call.Table<Models::MultiBonusCatalogue>(), run.Quest.ID, gap);
}

}
