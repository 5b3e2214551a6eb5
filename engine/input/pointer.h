#pragma once

#include <cstdint>

#include "engine/core/geometry.h"

namespace engine {

enum class PointerPhase : std::uint8_t { Began, Moved, Stationary, Ended, Cancelled };

// A finger on the screen, or the mouse. Positions are pixels from the lower left corner.
struct Pointer {
    int id = 0;
    PointerPhase phase = PointerPhase::Began;
    Vector2 position;
};

// What a touch area is told.
struct PointerEvent {
    int id = 0;
    Vector2 position;
    Vector2 pressPosition;
    Vector2 delta;  // since the last event
};

}
