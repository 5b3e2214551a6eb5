#pragma once

#include <string_view>

// Names are read on every device, and drawn with the one font that all of them have.
namespace Orvane::Rules {

bool IsWritable(char32_t character);
bool IsWritable(std::string_view text);  // every character of it

}
