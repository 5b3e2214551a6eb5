#pragma once

#include "engine/animation/animator.h"
#include "game/ui/exclusive_button_block_ui.h"
#include "game/ui/loadable_menu.h"

namespace Orvane {

// The system menu as a panel that slides in when its object is switched on.
class SystemMenu : public ExclusiveButtonBlockUI, public ILoadableMenu {
protected:
    void OnStart() override;

private:
    Ref<Button> CloseButton;
    Ref<Animator> Panel;
};

}
