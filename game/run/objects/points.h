#pragma once

#include "engine/core/geometry.h"
#include "framework/names.h"

namespace Orvane {

enum class Points { Coin, RedCoin, Lift };

// Adds to the score, and lets it be seen where it was made. Only a boss battle and a tower keep one.
void Score(Points points, const Vector3& at);

}
