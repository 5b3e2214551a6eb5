#pragma once

#include "game/ingame/gauge.h"

namespace Orvane {

class PlayerController;

// Whoever has just been hurt looks at the road: what it has cost stands there, too, at his heels.
class LifeAtHeels final : public Gauge {
public:
    void Bind(PlayerController& party);
    Rect OnScreen() const;  // pixels; empty while there is nothing to tell
    void Draw(Painter& painter, const Rect& area) override;

private:
    Ref<PlayerController> _party;
};

}
