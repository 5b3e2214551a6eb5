/*
 * Ranks the party's heroes against a boss's attributes, and decides by the glancing blows counted
 * so far whether to name one instead of the leader.
 */
#include "game/bosses/glancing_blows.h"

#include <algorithm>

#include "game/combat/damage_calculator.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"

namespace Orvane {

Ref<Character> BestAgainst(Models::Attributes boss, const PlayerController& party)
{
    Ref<Character> best;
    int most = 0;
    for (const auto& hero : party.AllCharacter()) {
        const auto type = DamageCalculator::GetDamageType(hero->Status().GetAttributes(), boss);
        if (type == DamageType::Resist) continue;
        // Being free outweighs being strong: free and Weak gives 4, free and Normal 3, resting and
        // Weak 2, resting and Normal 1.
        const int worth = (type == DamageType::Weak ? 2 : 1) + (hero->IsChangeCoolTime() ? 0 : 2);
        // The old maximum is compared, so on a tie the earlier hero stays.
        if (worth > std::exchange(most, std::max(most, worth))) best = hero;
    }
    return best;
}

// Whoever was sent because the strongest still had to rest is relieved by her.
Ref<Character> BetterThanLeader(Models::Attributes boss, const PlayerController& party)
{
    const auto& glancing = Own<GlancingBlows>();
    const auto leader = party.CurrentCharaAttribute().Value();
    if (glancing.AreEnough(leader, boss)) return BestAgainst(boss, party);
    // A leader who does Normal damage gives way only to a free hero with Weak.
    if (!glancing.HasTold(boss) || DamageCalculator::GetDamageType(leader, boss) != DamageType::Normal) return {};
    const auto best = BestAgainst(boss, party);
    const bool isStrong =
        best && DamageCalculator::GetDamageType(best->Status().GetAttributes(), boss) == DamageType::Weak;
    return isStrong && !best->IsChangeCoolTime() ? best : Ref<Character>();
}

}
