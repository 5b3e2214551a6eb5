#pragma once

#include <string>
#include <vector>

#include "game/ingame/rush/beaten_boss.h"

namespace Orvane {

namespace Models {
struct Enemy;
}

// What is a boss's own while all strike him: one rush isn't like the next, and one boss not like another.
struct RushManner {
    struct Bout {
        BeatenWay Way = BeatenWay::Flattened;
        std::string Call;     // to whoever taps
        std::string Hangs;    // a picture: what is hung on him
        bool InTurn = false;  // taps at the left and at the right, by turns, hang it twice as fast
    };
    std::vector<Bout> Bouts;         // in turn, from the first rush on
    std::vector<std::string> Flies;  // pictures of what flies off him
    std::string Unit;                // by which blows are counted
};
const RushManner& MannerOf(const Models::Enemy& boss);  // the usual one, if he has none of his own

}
