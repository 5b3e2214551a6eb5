#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/fields.h"
#include "framework/names.h"

namespace Orvane {

ENUM(Feat, Damage, Felled, Rush, Found)

// What each member of a team has done in a run. Everybody counts what everybody hears, so all read the same at the end.
// One's own lives as long as the game: Own<TeamFeats>().
class TeamFeats {
public:
    void Clear() { _sums.clear(); }
    void Add(int member, Feat feat, double amount) { _sums[member][feat] += amount; }

    struct Honour {
        Orvane::Feat Feat = Feat::Found;
        int Amount = 0;  // 0: he has only run along
    };
    // Each for what he did best, and no two for the same.
    std::map<int, Honour> HonoursOf(const std::vector<int>& members) const;

private:
    double Sum(int member, Feat feat) const;

    std::map<int, std::map<Feat, double>> _sums;
};

std::string TextOf(const TeamFeats::Honour& honour);

}
