#pragma once

#include "engine/core/fields.h"

namespace engine {

// How a motion spreads over its time. Out: fast first. Back: beyond the end and home again.
ENUM(Ease, Linear, InOutSine, OutQuad, OutCubic, InOutCubic, OutQuint, OutBack, InExpo, OutExpo, InOutExpo)

float Eased(Ease ease, float share);  // from 0 to 1

}
