/*
 * Binds a button to one of three ways out, all carried out by the menu controller; Leave is
 * static, so a screen can use it without this component.
 */
#include "game/ui/menu_exit.h"

#include "engine/ui/button.h"
#include "game/ui/menu_dialog.h"
#include "game/ui/menu_transition_controller.h"

namespace Orvane {

FIELDS(MenuExit, Way)

void MenuExit::OnStart()
{
    Bind(Get<Button>(), Way == MenuExitWay::Home ? MenuButtonType::Common : MenuButtonType::Return,
         [this] { return Leave(Way); });
}

Stream<Unit> MenuExit::Leave(MenuExitWay way)
{
    auto& menus = MenuTransitionController::Instance();
    if (way == MenuExitWay::Back) return menus.BackTransition();
    const auto dialog = World::Current().Find<MenuDialog>();
    // BackHome leaves an open system menu standing; Home hides it, before the change has loaded.
    if (way == MenuExitWay::Home && dialog) dialog->SetActive(false);
    return menus.Transition("Home");
}

}
