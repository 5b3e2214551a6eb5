#pragma once

#include "game/enemies/actions/line_attack_action.h"

namespace Orvane {

// The sheet that lay over ビュウドウ flies off, onto whoever is still busy before him.
class MorningAction final : public LineAttackAction {
public:
    // Whoever has met it once must be able to show that he has learnt it: no rush cuts the first ones off.
    bool IsLesson() const { return TimesDone() < Lessons; }
    Flow<Unit> Wake(Scoped spared);  // his last shield, until that has come down

    // In his rage one washing follows another. What the first has spared holds until the next begins.
    void SpareUntilNext(Scoped spared) { _spared = std::move(spared); }
    void BeginNext() { _spared = {}; }

private:
    int Lessons = 2;
    Scoped _spared;
};

}
