#include "game/ui/menu_exit.h"

#include "engine/ui/button.h"
#include "game/ui/exclusive_button_block_ui.h"
#include "game/ui/menu_transition_controller.h"

namespace Orvane {

FIELDS(MenuExit, To)

void MenuExit::OnStart()
{
    auto& block = GetInParent<ExclusiveButtonBlockUI>()->ButtonBlock();
    BindToOnClick(Get<Button>(), block, To.empty() ? MenuButtonType::Return : MenuButtonType::Common, [this] {
        auto& menus = MenuTransitionController::Instance();
        return To.empty() ? menus.BackTransition() : menus.Transition(To);
    }).AddTo(this);
}

}
