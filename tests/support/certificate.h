#pragma once

#include <string>

#include "tests/support/temporary_folder.h"

// A certificate that vouches for itself and for 127.0.0.1, as a player who serves friends would make one.
struct Certificate {
    Certificate();

    TemporaryFolder folder;
    const std::string certificate = folder.path + "/certificate.pem";
    const std::string key = folder.path + "/key.pem";
    std::string publicKey;  // hexadecimal
};
