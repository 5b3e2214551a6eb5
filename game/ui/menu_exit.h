#pragma once

#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

// Where a way out of a menu leads.
ENUM(MenuExitWay, Back,  // to the menu before
     BackHome,           // to home, where the system menu still stands open if it led here
     Home)               // to home and nothing else

// Makes a button of a menu a way out. One that does more than that is switched off in the template ("enabled": false)
// and bound by its screen.
class MenuExit : public ScreenPart {
public:
    static Stream<Unit> Leave(MenuExitWay way);

protected:
    void OnStart() override;

private:
    MenuExitWay Way = MenuExitWay::Back;
};

}
