#pragma once

#include <map>
#include <string>

#include "game/combat/damage_info.h"

namespace Orvane {

// What has cost the own party its life in a run: if it is lost, the advice is about that. It lives as long as the game:
// Own<Losses>().
class Losses {
public:
    void Clear();
    void RunIntoWall() { _isAtWall = true; }  // it costs what a fall does, which comes next
    void Add(const DamageInfo& hit);
    std::string Worst() const;  // what took most of it, as tips name it; none: nothing that has a name

private:
    std::string KindOf(const DamageInfo& hit);

    std::map<std::string, double> _sums;
    bool _isAtWall = false;
};

}
