/*
 * Writes the factor with at most one decimal: 1.5 becomes ×1.5.
 */
#include "game/bosses/rush_gift.h"

#include "engine/core/text.h"

namespace Orvane {

FIELDS(RushGift, Times, Call)

std::string RushGift::Sign() const { return "×" + engine::FormatNumber(Times, "0.#"); }

}
