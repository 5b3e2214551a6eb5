/*
 * Binds the close button to the exit animation, and switches the object off when the animation's
 * stream yields.
 */
#include "game/ui/system_menu.h"

#include "engine/ui/button.h"
#include "game/data/helpers/animations.h"

namespace Orvane {

FIELDS(SystemMenu, CloseButton, Panel)

void SystemMenu::OnStart()
{
    Bind(CloseButton, MenuButtonType::Return, [this] {
        return EtcHelper::PlayOneShot(Panel, "Home_SlideMenu_Exit").Do([this](const auto&) { SetActive(false); });
    });
}

}
