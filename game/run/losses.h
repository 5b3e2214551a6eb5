#pragma once

#include <map>
#include <string>

#include "game/combat/damage_info.h"

namespace Orvane {

// What has cost the own party its life in a run: if it is lost, the advice is about that. It lives as long as the game:
// Own<Losses>().
class Losses {
public:
    void Clear() { _sums.clear(); }
    void Add(const DamageInfo& hit);
    std::string Worst() const;  // what took half of it and more, as tips name it; none: many things did

private:
    std::map<std::string, double> _sums;
};

}
