/*
 * Draws identifiers from secure random bytes and turns them into text or a hash.
 */
#include "engine/core/guid.h"

#include <algorithm>
#include <bit>

#include "engine/core/encoding.h"
#include "engine/core/exception.h"
#include "engine/core/random.h"

namespace engine {

Guid Guid::NewGuid()
{
    Guid guid;
    const Bytes random = SecureRandom(guid._bytes.size());
    std::copy(random.begin(), random.end(), guid._bytes.begin());
    guid._bytes[6] = (guid._bytes[6] & 0x0F) | 0x40;  // says that it was drawn, not counted
    // Keeps the low six bits and fixes the top two: 0xFF becomes 0xBF.
    guid._bytes[8] = (guid._bytes[8] & 0x3F) | 0x80;
    return guid;
}

std::string Guid::ToString() const
{
    std::string text = ToHex(_bytes);
    // The positions count the dashes already inserted, so they must ascend.
    for (const int dash : {8, 13, 18, 23}) text.insert(dash, 1, '-');
    return text;
}

std::int32_t Guid::GetHashCode() const
{
    const auto words = std::bit_cast<std::array<std::int32_t, 4>>(_bytes);
    return words[0] ^ words[1] ^ words[2] ^ words[3];
}

}
