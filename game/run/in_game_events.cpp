#include "game/run/in_game_events.h"

namespace Orvane {

int InGameEvents::GenerateEventParam::GenerateSortNum() const
{
    const char digit = ObjectId.size() > 3 ? ObjectId[3] : '0';
    return digit >= '0' && digit <= '9' ? digit - '0' : 0;
}

}
