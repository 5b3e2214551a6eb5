#pragma once

#include <string>

#include "framework/names.h"

namespace Orvane {

// Where the game's services answer, and whom it takes for them: Own<ServerSettings>(). By default they answer within
// its own process.
struct ServerSettings {
    std::string Address = "app://services";
    std::string Authority;  // a file with certificates that are trusted beside those of the system
    std::string PublicKey;  // hexadecimal: the only one that their certificate may have
};

}
