/*
 * Replaces all of a player's parties at once with those he sends. Every party is checked before
 * anything is stored, so one bad member or name refuses the whole edit and leaves the old parties
 * as they were.
 */
#include <algorithm>

#include "engine/core/text.h"
#include "game/data/server/growth.h"
#include "service/game/game_function.h"
#include "service/game/missions.h"
#include "service/game/words.h"

namespace service {

namespace {

// Measured in UTF-16 units, so a character outside the basic plane, such as most emoji, takes two
// of the ten.
constexpr std::size_t longestName = 10;

// A leader and up to two more, all different and all his own.
bool IsParty(const Player& player, const std::vector<std::string>& ids)
{
    if (ids.size() != 3 || ids[0].empty()) return false;
    return std::ranges::all_of(ids, [&](const std::string& id) {
        // Empty places are let through before the count, or two of them would be refused as
        // duplicates.
        return id.empty() || (std::ranges::count(ids, id) == 1 &&
                              std::ranges::count(player.Characters, id, [](const auto& one) { return one->ID; }) == 1);
    });
}

Server::EditResponse Edit(Call& call, const Server::EditRequest& asked)
{
    const auto& wanted = asked.NewSettings;
    const auto count = static_cast<int>(wanted.Groups.size());
    if (count != call.Game.Settings.PartyCount || wanted.Selected < 0 || wanted.Selected >= count) {
        throw Refusal::NotUnderstood;
    }
    for (const auto& party : wanted.Groups) {
        if (!IsParty(call.Caller, party.CharacterIDs)) throw Refusal::NotPossible;
        if (Utf16Length(party.Name) > longestName) throw Refusal::NameTooLong;
        if (!Validate(call.Game, {{}, party.Name}).Approval) throw Refusal::NotPossible;
    }
    call.Caller.Parties = wanted;
    Count(call, MissionCondition::EditParty);
    return WithParts<Server::EditResponse>(call);
}

const GameFunction edit("/api/Edit", Edit);

}

}
