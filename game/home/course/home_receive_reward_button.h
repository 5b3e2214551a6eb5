#pragma once

#include "engine/core/date_time.h"
#include "engine/ui/label.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

// Tells how long the gifts for the time away still grow: eight hours from the last claim on.
class HomeReceiveRewardButton : public UIBase {
public:
    void Show(DateTime from);

private:
    void ShowTime();

    Ref<Entity> RemainingBG, MaxBG;  // one of them is there
    Ref<Label> TimeText;

    DateTime _full;
    Life _countdown;
};

}
