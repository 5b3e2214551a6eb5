#include "service/game/team_bonus.h"

#include <algorithm>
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
        if (!other) continue;
        ++others;
        gap += own - PowerOf(call, *other, other->Parties.Groups.at(other->Parties.Selected).CharacterIDs);
    }
    return others == 0 ? nullptr : Rules::TeamBonus(call.Table<Models::MultiBonusCatalogue>(), run.Quest.ID, gap);
}

}
