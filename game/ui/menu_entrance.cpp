/*
 * Binds the button on its own entity to opening the named menu, with MayLeaveHome deciding whether
 * it can be pressed.
 */
#include "game/ui/menu_entrance.h"

#include "engine/ui/button.h"
#include "game/ui/menu_transition_controller.h"

namespace Orvane {

FIELDS(MenuEntrance, Menu)

void MenuEntrance::OnStart()
{
    Bind(Get<Button>(), MenuTransitionController::MayLeaveHome(), MenuButtonType::Common,
         [menu = Menu] { return MenuTransitionController::Instance().Open(menu); });
}

}
