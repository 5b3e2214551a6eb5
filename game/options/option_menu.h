#pragma once

#include "game/ui/exclusive_button_block_ui.h"
#include "game/ui/loadable_menu.h"

namespace Orvane {

class TabPages;

// The settings: sound and steering, downloads, the account.
class OptionMenu : public ExclusiveButtonBlockUI, public ILoadableMenu {
protected:
    void OnEnable() override;

private:
    Ref<Orvane::TabPages> TabPages;
};

}
