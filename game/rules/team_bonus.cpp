/*
 * Picks the highest step within the gap, whatever the order of the rows: of 0, 100 and 300, a gap
 * of 250 gets 100.
 */
#include "game/rules/team_bonus.h"

namespace Orvane::Rules {

const Models::MultiBonusData* TeamBonus(const Models::MultiBonusCatalogue& steps, std::string_view questID, int gap)
{
    const Models::MultiBonusData* reached = nullptr;
    for (const auto& step : steps.GetMultiBonusData(questID)) {
        if (step.DiffCP <= gap && (!reached || step.DiffCP > reached->DiffCP)) reached = &step;
    }
    return reached;
}

}
