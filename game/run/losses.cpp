#include "game/run/losses.h"

#include <algorithm>

namespace Orvane {

void Losses::Clear()
{
    _sums.clear();
    _isAtWall = false;
}

std::string Losses::KindOf(const DamageInfo& hit)
{
    switch (hit.SourceType) {
        case DamageSourceType::Fall:
            return std::exchange(_isAtWall, false) ? "Wall" : "Fall";
        case DamageSourceType::Trap:
            return "Trap";
        case DamageSourceType::Zako:
            return "Enemy";
        case DamageSourceType::SpecialAttack:
            return "SpecialAttack";
        default:
            return hit.DamageType == DamageType::Weak ? "Weak" : "";
    }
}

void Losses::Add(const DamageInfo& hit) { _sums[KindOf(hit)] += std::max(hit.Damage, 0); }

std::string Losses::Worst() const
{
    const auto worst = std::ranges::max_element(_sums, {}, [](const auto& one) { return one.second; });
    return worst == _sums.end() ? "" : worst->first;
}

}
