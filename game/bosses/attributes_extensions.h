#pragma once

#include <string>

#include "game/data/master_types.h"

namespace Orvane::AttributesExtensions {

Models::Attributes GetWeaknessAttribute(Models::Attributes source);  // the one that is strong against it
std::string GetAuraEffectAddress(Models::Attributes source);         // how a boss of this attribute glows
std::string GetChangeEffectAddress(Models::Attributes source);       // and how he takes it on

}
