#pragma once

#include "framework/app/behaviour.h"

namespace Orvane {

// Thorns and whatever else on the course hurts by itself, without an enemy behind it. A hit costs a share of what the
// party has brought along, so that it is the same to beginners and to heroes, alone and in a team. Whoever is over its
// middle has cleared it, also if a heel still hangs there.
class HarmfulTouch final : public BrindleBehaviour {
private:
    void OnTriggerStay(const Touch& touch) override;

    float Share = 0.08f;
};

}
