#pragma once

#include <string>

#include "engine/object/component.h"
#include "framework/names.h"

namespace Orvane {

// What is at home in one place of the world. Blocks serve in all of them; elsewhere it stays away.
class Native final : public Component {
public:
    void SettleIn(const std::string& place) { Self().SetActive(place == Home); }

private:
    std::string Home;  // "prairie"
};

}
