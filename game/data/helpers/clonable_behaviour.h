#pragma once

#include <optional>
#include <string>

#include "framework/app/behaviour.h"

namespace Orvane {

// A component whose object can make more of itself.
class ClonableBehaviour : public Host::BrindleBehaviour {
public:
    // Without a name the copy keeps this one's. Its place is taken as the world's or as relative to the parent.
    virtual Entity& Clone(std::optional<std::string> name = {}, Entity* parent = nullptr, bool active = true,
                          bool worldPositionStays = false);
};

}
