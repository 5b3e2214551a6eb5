#pragma once

#include <string>
#include <string_view>

namespace Orvane::Util {

// Reads the escapes that a text kept when it was written as data: \r\n as a line break, \u3042 as the character.
// A damaged escape throws a FormatException.
std::string checkUtf16(std::string_view _str);  // called by nobody yet

}
