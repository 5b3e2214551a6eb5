#pragma once

#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

// The shade between a dialog and what lies below it. Of several, each upper one takes as much light from those below as
// it has itself, so that the screen is never darker than with one.
class Veil : public UIBase {
protected:
    void OnLateUpdate() override;

private:
    float Darkness() const;  // 0 to 1, as the dialog's motion has it now
    std::size_t Layer() const;
};

}
