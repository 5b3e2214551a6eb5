#pragma once

#include <string>

#include "game/data/master_types.h"

namespace Orvane::AttributesExtensions {

std::string GetAuraEffectAddress(Models::Attributes source);    // how a boss of this attribute glows
std::string GetChangeEffectAddress(Models::Attributes source);  // and how he takes it on

}
