#pragma once

#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

// Lets motions and timelines of its object make sounds.
class StagingSound : public UIBase {
public:
    void PlaySound(const std::string& name);
};

}
