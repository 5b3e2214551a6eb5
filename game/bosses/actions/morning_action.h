#pragma once

#include "game/enemies/actions/line_attack_action.h"

namespace Orvane {

// What lay over him flies off, onto whoever is still busy before him.
class MorningAction final : public LineAttackAction {
public:
    // Whoever has met it once must be able to show that he has learnt it: no rush cuts the first ones off.
    bool IsLesson() const { return TimesDone() < Lessons; }
    Flow<Unit> Wake(bool isOpen = true);  // and then his last shield may break

private:
    int Lessons = 2;
};

}
