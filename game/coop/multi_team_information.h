#pragma once

#include <array>

#include "game/coop/multi_matching_bonus.h"
#include "game/session/player_information.h"
#include "game/session/session.h"

namespace Orvane {

struct MultiPlayerInformationForTeam : IPlayerInformation {
    std::string PlayerID;
};

// Who is in the player's team and with which party, by their places in the room. It follows what the members write. A
// place whose texts can't be read is free.
class MultiTeamInformation {
public:
    using Players = std::array<MultiPlayerInformationForTeam, Session::Max_Member_Count>;

    MultiTeamInformation();
    ~MultiTeamInformation() { life.Dispose(); }

    const Players& PlayerInformations() const { return _playerInformations; }
    Stream<Unit> OnUpdated() const { return _updated; }

    int TotalCP() const;
    int GetTotalSubCP() const;                         // how much stronger the player is than the others together
    MultiMatchingBonus GetMultiMatchingBonus() const;  // in the selected quest

    Life life;

private:
    void Rebuild(const std::vector<PropertyTable>& parties);

    Players _playerInformations;
    Subject<Unit> _updated;
};

}
