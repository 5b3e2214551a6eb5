/*
 * Walks a curve's levels upwards, remembers the last one reached and interpolates its cost towards
 * the next. The rows have to come in rising order of EXP, as the first one out of reach ends the
 * walk.
 */
#include "game/rules/growth_cost.h"

#include <cmath>

#include "game/data/tables/growth_tables.h"

namespace Orvane::Rules {

int GoldForExperience(const Models::GrowthCatalogue& growth, std::string_view curve, int experience)
{
    const Models::GrowthCatalogue::MasterData* reached = nullptr;
    for (const auto& level : growth.GetGroup(curve)) {
        if (level.EXP <= experience) {
            reached = &level;
            continue;
        }
        if (!reached) return 0;
        // With EXP 100 to 200 and Cost 50 to 75, an experience of 150 gives 50 + ceil(12.5) = 63.
        const double share = static_cast<double>(experience - reached->EXP) / (level.EXP - reached->EXP);
        return reached->Cost + static_cast<int>(std::ceil(share * (level.Cost - reached->Cost)));
    }
    return reached ? reached->Cost : 0;
}

}
