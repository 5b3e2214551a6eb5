#pragma once

#include <string>
#include <string_view>

#include "framework/names.h"

// Switches and values on the process's command line, which is one text here.
namespace Brindle::CommandLineArgs {

bool Find(std::string_view key);  // in any letter case; the beginning of a longer switch counts too
std::string GetValue(std::string_view key, std::string_view defaultValue);  // "-level 3" or "-level=3"
std::string ExtractValue(std::string_view text);                            // the first word, or what its quotes hold

}
