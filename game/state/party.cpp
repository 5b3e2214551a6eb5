/*
 * Resolves the character IDs of a party through gv on each call and sums up HP and CP, counting
 * only characters that the player owns.
 */
#include "game/state/party.h"

#include "game/state/gv.h"

namespace Orvane {

OwnedCharacter Party::At(std::size_t place) const
{
    // Ownership is checked first because GetUserCharacter throws otherwise; a place beyond the end
    // gives null as well.
    if (place >= IDs.size() || !gv::Instance().HasUserCharacter(IDs[place])) return nullptr;
    return gv::Instance().GetUserCharacter(IDs[place]);
}

std::vector<OwnedCharacter> Party::Characters() const
{
    std::vector<OwnedCharacter> members;
    for (std::size_t i = 0; i < IDs.size(); ++i) {
        if (auto member = At(i)) members.push_back(std::move(member));
    }
    return members;
}

int Party::TotalHP() const
{
    int sum = 0;
    for (const auto& member : Characters()) sum += member->ModifiedTotalHP();
    return sum;
}

int Party::TotalCP() const
{
    int sum = 0;
    for (const auto& member : Characters()) sum += member->CP();
    return sum;
}

}
