/*
 * Picks the first of the owner's assist characters, or null without one.
 */
#include "service/game/lending.h"

namespace service {

OwnedCharacter LentBy(const UserFollowData& owner)
{
    return owner.AssistCharacter.empty() ? nullptr : owner.AssistCharacter[0];
}

}
