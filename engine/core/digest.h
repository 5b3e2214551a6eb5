#pragma once

#include "engine/core/bytes.h"

namespace engine {

Bytes Md5(ByteView data);  // tells texts apart, protects nothing
Bytes Sha256(ByteView data);
Bytes HmacSha256(ByteView key, ByteView data);

// For secrets short enough to be tried out one by one: each try costs `rounds` digests (PBKDF2).
Bytes StretchedSha256(ByteView secret, ByteView salt, int rounds);

}
