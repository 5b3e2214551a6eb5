#pragma once

#include <set>
#include <string>

#include "framework/names.h"

namespace Orvane {

// Which attacks the own player has leapt over without being hit. Who knows one needs no sign any more that tells him to
// leap, until it hits him. An attack is known by its mark on the ground.
class CleanLeaps {
public:
    bool IsKnown(const Entity& mark) const;
    void Add(const Entity& mark);
    void Forget(const Entity& mark);

private:
    std::set<std::string> _known;
};

}
