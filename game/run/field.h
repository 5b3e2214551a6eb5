#pragma once

#include "engine/object/entity.h"
#include "framework/names.h"

// What an object of the run moves with: the course, or nothing but its own code.
namespace Orvane::Field {

enum class UpdateMode { Absolute, Relative };

void SetUpdateMode(Entity& target, UpdateMode mode);  // it stays where it is in the world

}
