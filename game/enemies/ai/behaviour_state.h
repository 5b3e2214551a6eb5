#pragma once

#include "engine/core/fields.h"
#include "framework/names.h"

namespace Orvane {

// What an enemy is about. Each state has a tree of its own.
ENUM(BehaviourState, None = 0, Ready = 1, Infight = 2, Outrange = 3, Anger = 4, Stun = 5)

}
