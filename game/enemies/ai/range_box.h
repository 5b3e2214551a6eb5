#pragma once

#include "engine/object/entity.h"
#include "framework/names.h"

namespace Orvane {

// A box around an enemy within which it notices a party. It doesn't turn with it.
struct RangeBox {
    Vector3 center;  // from its place
    Vector3 size;

    bool HoldsPlayer(const Entity& enemy) const;
};

}
