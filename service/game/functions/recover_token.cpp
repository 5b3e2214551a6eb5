/*
 * Sells a full set of tokens for orbs or for one recovery item. What has grown back by itself is
 * settled first, and all refusals for state or type come before tokens are added.
 */
#include "game/data/server/shop.h"
#include "game/rules/limits.h"
#include "game/rules/stamina.h"
#include "service/game/game_function.h"
#include "service/game/items.h"

namespace service {

namespace {

Server::RecoverTokenResponse RecoverToken(Call& call, const Server::RecoverTokenRequest& asked)
{
    auto& player = call.Caller;
    auto& status = player.Status;
    // Must come before the clock is set to now below, or the tokens due for the time gone by would
    // be lost.
    Rules::SettleTokens(status.Token, status.TokenRecoverTime, call.Now);
    if (status.Token > call.Game.Settings.ItemLimit) throw Refusal::NotPossible;

    if (asked.TokenRecoverType == Server::TokenRecoverType::Orb) {
        PayOrbs(call, Rules::TokenHealCost);
    } else if (asked.TokenRecoverType == Server::TokenRecoverType::TokenRecoverItem) {
        Pay(call, ItemType::TokenRecoverItem, "", 1);
    } else {
        throw Refusal::NotUnderstood;
    }
    // Added on top, not filled up: with a maximum of 5, 2 tokens become 7.
    status.Token += Rules::MaxToken;
    status.TokenRecoverTime = call.Now;
    return WithParts<Server::RecoverTokenResponse>(call);
}

const GameFunction recoverToken("/api/RecoverToken", RecoverToken);

}

}
