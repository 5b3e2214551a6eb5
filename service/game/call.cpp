/*
 * Settling a call runs two steps on it: character marks first, then missions.
 */
#include "service/game/call.h"

#include "service/game/growth.h"
#include "service/game/missions.h"

namespace service {

void Settle(Call& call)
{
    MarkCharacters(call);
    JudgeMissions(call);
}

}
