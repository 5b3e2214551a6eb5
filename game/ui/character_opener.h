#pragma once

#include <string>

#include "engine/rx/stream.h"
#include "framework/names.h"

namespace Orvane {

// What the icon of an owned character asks of the menu that it stands in.
class ICharacterOpener {
public:
    virtual ~ICharacterOpener() = default;

    // Shows the character in full. Yields the ids of those that are changed there.
    virtual Stream<std::string> OpenDetail(const std::string& characterID) = 0;
};

}
