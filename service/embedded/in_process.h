#pragma once

#include <memory>
#include <string>

#include "service/services.h"

namespace service {

// From now on, for this run of the engine, the game's requests to the address are answered here. Replies arrive with a
// later frame.
void AnswerInProcess(const std::string& address, std::shared_ptr<Services> services);

}
