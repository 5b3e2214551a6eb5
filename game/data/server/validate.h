#pragma once

#include "game/data/server/envelope.h"

// Whether a text that a player has typed may be shown to others. It has an address of its own and needs no nonce.
namespace Orvane::Server {

struct ValidateRequest {
    std::string UserID;
    std::string Text;
};
struct ValidateResponse : FromServer {
    std::string Text;  // as it may be stored
    bool Approval = false;
};

}
