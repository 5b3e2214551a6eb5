#pragma once

#include <string>
#include <vector>

#include "game/ingame/rush/beaten_boss.h"
#include "game/ingame/rush/rush_thumb.h"

namespace Orvane {

namespace Models {
struct Enemy;
}

// What is a boss's own while all strike him: one rush isn't like the next, and one boss not like another.
struct RushManner {
    struct Bout {
        BeatenWay Way = BeatenWay::Flattened;
        std::string Call;                 // to whoever taps
        std::string Hangs;                // a picture: what is hung on him
        ThumbWay Thumb = ThumbWay::Drum;  // what fills him best
        int Full = 5;                     // taps that it counts for to hold him until he is full
        float Seconds = 0;                // for taps in a later rush, if its thumb needs more than usual
        bool IsLast = false;              // kept for the rush that he can't survive, whichever it is
    };
    const Bout& BoutOf(int rushes, bool isLast) const;  // after so many on him

    std::vector<Bout> Bouts;         // in turn, from the first rush on
    std::vector<std::string> Flies;  // pictures of what flies off him
    std::string Unit;                // by which blows are counted
    std::string Answer;              // a sound: his own, to each blow that is just as the hand shows
};
const RushManner& MannerOf(const Models::Enemy& boss);  // the usual one, if he has none of his own

}
