#pragma once

#include <optional>

#include "engine/scenery/scenic.h"
#include "game/player/leap_ahead.h"

namespace Orvane {

class PlayerController;

// Shows whoever is new when to jump, for his own head hides what he has to get over. A ring closes around that of his
// hero, and where both meet is the best time for it. As long as a jump helps, the ring is bright and the jump key
// lights up: that is for whoever waits for a sign. After a few clean leaps he no longer needs it on the way, until one
// goes wrong. The device remembers that.
class LeapGuide final : public Scenic {
public:
    bool IsShown() const { return _next.has_value(); }
    bool IsNow() const;  // a jump that begins now clears what comes

    void DrawMark(Scenery& scenery) override;
    void DrawAbove(Scenery& scenery) override;
    void MakeDrawings() const override;

private:
    void OnUpdate() override;
    void Watch(const PlayerController& party);

    std::optional<LeapAhead> _next;  // that it shows
    bool _isLeaping = false;         // over what it has shown
};

}
