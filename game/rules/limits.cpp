/*
 * Puts a rarity's number into a burst item's id: 3 gives ITM43901001.
 */
#include "game/rules/limits.h"

namespace Orvane::Rules {

std::string GenericBurstID(Rarity rarity) { return "ITM4" + std::to_string(static_cast<int>(rarity)) + "901001"; }

}
