#pragma once

#include <string>

#include "engine/rx/stream.h"
#include "game/data/server/validate.h"

namespace Orvane::NGWord {

using Request = Server::ValidateRequest;
using Response = Server::ValidateResponse;

// Whether others may see a text that the player has typed, and how it may be stored.
Stream<Response> Validate(const std::string& userID, const std::string& text);

}
