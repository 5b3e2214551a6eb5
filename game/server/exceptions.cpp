/*
 * Reads the decimal code from the message of a game server error, judging by its root cause and
 * not its wrappers.
 */
#include "game/server/exceptions.h"

#include "engine/core/text.h"

namespace Orvane {

std::optional<Server::Refusal> RefusalOf(const std::exception_ptr& error)
{
    const auto root = GetRootCauseException(error);
    const auto* refused = As<OrvaneBaseException>(root);
    int code = 0;
    if (!refused || !TryParseNumber(refused->Message(), code)) return std::nullopt;
    return static_cast<Server::Refusal>(code);
}

}
