#pragma once

#include "game/data/server/validate.h"
#include "service/game/content.h"

namespace service {

// Whether others may read the text, and can. Width, case and kana don't hide a banned word.
Server::ValidateResponse Validate(const Content& game, const Server::ValidateRequest& asked);

}
