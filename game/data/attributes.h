#pragma once

#include "engine/core/fields.h"
#include "framework/names.h"

// What characters and enemies are made of, and what they fight with.
namespace Orvane::Models {

ENUM(Attributes, Fire = 0, Water = 1, Tree = 2, Light = 3, Darkness = 4, Nothing = 5)
ENUM(WeaponType, None = 0, Slash = 1, Strike = 2, Thrust = 3, Magical = 4)

}
