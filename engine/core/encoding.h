#pragma once

#include <string>
#include <string_view>

#include "engine/core/bytes.h"

namespace engine {

std::string ToBase64(ByteView bytes);
Bytes FromBase64(std::string_view text);  // damaged text throws FormatException

std::string ToHex(ByteView bytes);  // lower case
Bytes FromHex(std::string_view text);
int HexValue(char digit);  // -1 for any other character

std::string EscapeUri(std::string_view text);  // all but letters, digits and -_.~

// Text in an encoding by name ("UTF-8", "Shift_JIS"). An unknown name throws ArgumentException; a character that the
// encoding lacks becomes "?".
Bytes Encode(std::string_view text, const std::string& encoding);
std::string Decode(ByteView bytes, const std::string& encoding);

}
