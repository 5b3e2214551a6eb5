#pragma once

#include <vector>

#include "framework/app/behaviour.h"

namespace Orvane {

// What gathers over a boss, as one sees it: so many pieces, of which the last goes first.
class BrewPieces {
public:
    using LendsItsFields = void;

    int Count() const { return static_cast<int>(Pieces->Children().size()); }
    void ShowLeft(float left, float share, float seconds) const;  // of them, and of the time that passes
    void ShowBlow(int piece) const;
    void ShowGone(int piece) const;
    bool FreesLanes() const { return static_cast<bool>(Freed); }
    float FallsFor() const { return FallTime; }  // seconds
    void Fall(int left, float share);
    void Hide();  // each at its place again

private:
    void ShowFree(int left) const;

    Ref<Entity> Pieces;
    Ref<Entity> Gone;       // what one sees where a piece went,
    Ref<Entity> EachGone;   // or a child for each piece
    Ref<Entity> Freed;      // a child for each piece, on its lane: there the road is free once it has gone
    float Grown = 1.5f;     // a piece at last
    float Sinks = 0;        // so far under them, until he can't carry them any more
    float FallTime = 0.5f;  // in which the rest comes down. 0: it is seen otherwise

    struct Fallen {
        Vector3 place, from;  // on its boss, and in the world
    };
    std::vector<Fallen> _fallen;
};

}
