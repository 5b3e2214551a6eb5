#pragma once

#include "framework/names.h"
#include "game/data/master_types.h"

// Fire burns trees, trees drink water, water quenches fire; light and darkness hurt each other.
namespace Orvane::Rules {

Models::Attributes GetWeaknessAttribute(Models::Attributes source);  // the one that is strong against it
bool IsStrongAgainst(Models::Attributes striker, Models::Attributes struck);

}
