#pragma once

#include "framework/app/behaviour.h"

namespace Orvane {

// On what one has to read above the lanes: as long as it is there, the boss's shields hang below it.
class NeedsRoom final : public BrindleBehaviour {
public:
    static float Share();  // how far they have made room, from 0 to 1

protected:
    void OnEnable() override;
    void OnDisable() override;
};

}
