#include "service/game/lending.h"

namespace service {

OwnedCharacter LentBy(Call& call, const std::string& owner)
{
    const auto shown = call.Players.Show(owner);
    return shown && !shown->AssistCharacter.empty() ? shown->AssistCharacter[0] : nullptr;
}

}
