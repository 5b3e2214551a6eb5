#pragma once

#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

// Makes a button the way into the menu that its template names: "MenuEntrance": { "Menu": "Mission" }. It can't be
// pressed while the player's team waits for him. One that needs more than that is bound by its screen.
class MenuEntrance : public ScreenPart {
protected:
    void OnStart() override;

private:
    std::string Menu;
};

}
