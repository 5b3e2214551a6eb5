#pragma once

#include <string>

#include "service/game/call.h"

// A login opens a session. Its nonce has to stand in the reply, and the reply is kept for the case that it is asked for
// again; but whoever reads the file must not find a key to the player's account there. So the kept reply holds a seal,
// and only the ticket of the login, which the file doesn't hold either, turns it into the nonce.
namespace service {

std::string OpenSession(Call& call);  // yields the seal, to stand where the nonce belongs
std::string BreakSeal(std::string reply, const std::string& ticket);

}
