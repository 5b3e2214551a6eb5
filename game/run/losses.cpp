#include "game/run/losses.h"

#include <algorithm>

namespace Orvane {

namespace {

std::string KindOf(const DamageInfo& hit)
{
    if (hit.SourceType == DamageSourceType::Fall) return "Fall";
    if (hit.SourceType == DamageSourceType::SpecialAttack) return "SpecialAttack";
    return hit.DamageType == DamageType::Weak ? "Weak" : "";
}

}

void Losses::Add(const DamageInfo& hit) { _sums[KindOf(hit)] += std::max(hit.Damage, 0); }

std::string Losses::Worst() const
{
    double all = 0;
    for (const auto& [kind, sum] : _sums) all += sum;
    const auto worst = std::ranges::find_if(_sums, [all](const auto& one) { return one.second > 0.5 * all; });
    return worst == _sums.end() ? "" : worst->first;
}

}
