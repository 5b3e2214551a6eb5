#pragma once

#include <deque>
#include <set>
#include <string>

#include "engine/core/function.h"

namespace engine {

class Painter;

// Drawings that will soon be needed. Whoever draws the screen makes them, a few in each frame, so that a scene that is
// loaded shows its first frame as quickly as any other.
class DrawingsAhead {
public:
    static DrawingsAhead& Current();

    void Picture(const std::string& address);
    void Figure(const std::string& name, float height);  // all that is pinned to it; height in units

    bool IsEmpty() const { return _waiting.empty(); }
    void MakeSome(Painter& painter, double seconds);  // as many as fit into this time, and at least one

private:
    void Add(const std::string& key, Function<void(Painter&)> draw);

    std::set<std::string> _known;
    std::deque<Function<void(Painter&)>> _waiting;
};

}
