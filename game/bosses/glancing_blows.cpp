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
        const int worth = (type == DamageType::Weak ? 2 : 1) + (hero->IsChangeCoolTime() ? 0 : 2);
        if (worth > std::exchange(most, std::max(most, worth))) best = hero;
    }
    return best;
}

}
