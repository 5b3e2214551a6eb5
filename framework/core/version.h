#pragma once

#include <compare>
#include <string>
#include <string_view>

#include "framework/names.h"

namespace Brindle {

// "1.2", "1.2.3" or "1.2.3.4". A part that isn't given is -1, so that 1.2 comes before 1.2.0.
struct Version {
    int Major = 0;
    int Minor = 0;
    int Build = -1;
    int Revision = -1;

    auto operator<=>(const Version&) const = default;
    std::string ToString() const;
};

Version ToVersion(std::string_view text);  // throws FormatException

}
