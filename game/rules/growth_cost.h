#pragma once

#include <string_view>

#include "framework/names.h"

namespace Orvane::Models {
struct GrowthCatalogue;
}

namespace Orvane::Rules {

// What a character's whole experience is worth in gold, by its growth curve. Raising it costs the difference.
int GoldForExperience(const Models::GrowthCatalogue& growth, std::string_view curve, int experience);

}
