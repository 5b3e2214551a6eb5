#pragma once

#include <string>

#include "framework/names.h"

namespace Orvane {

// Where the game's services answer: Own<ServerSettings>(). By default that is within its own process.
struct ServerSettings {
    std::string Address = "app://services";
    std::string
        PublicKey;  // hexadecimal: the only one that the server's certificate may have; empty: as the device says
};

}
