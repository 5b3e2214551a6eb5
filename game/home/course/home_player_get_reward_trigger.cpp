/*
 * Reacts to a touched collider only if it carries a CoinTrap, then notifies the subscribers.
 */
#include "game/home/course/home_player_get_reward_trigger.h"

#include "engine/physics/collider.h"
#include "game/run/objects/coin_trap.h"

namespace Orvane {

FIELDS(HomePlayerGetRewardTrigger)

void HomePlayerGetRewardTrigger::OnTriggerEnter(const Touch& touch)
{
    if (touch.other->Get<CoinTrap>()) _getCoin.OnNext();
}

}
