#pragma once

#include <cstdint>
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

    // What a scene composes for itself. It does one piece of the work at each call, until it answers that all is done.
    using Work = Function<bool(Painter&)>;
    void Add(const std::string& key, Work work);

    void Picture(const std::string& address);
    void Figure(const std::string& name, float height);  // all that is pinned to it; height in units

    void Forget() { _known.clear(); }  // the next scene may need again what gave way to the present one's

    bool IsEmpty() const { return _waiting.empty(); }
    void MakeSome(Painter& painter, double milliseconds);  // as many as fit into this time, and at least one
    void MakeAll(Painter& painter);

    // Whether the present work may leave drawings to other cores, and that it does: they are there in a later frame.
    bool IsPatient() const { return _isPatient; }
    void Await() { _isAwaiting = true; }

    bool IsUrgent() const;  // few frames are drawn, as for single pictures: nothing can wait for the next one

private:
    bool _isPatient = false, _isAwaiting = false;
    std::int64_t _lastDrawn = 0;  // the number of the frame
    std::set<std::string> _known;
    std::deque<Work> _waiting;
};

}
