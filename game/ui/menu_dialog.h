#pragma once

#include "game/ui/dialog_base.h"

namespace Orvane {

// The system menu as a dialog over home. It stays open while one of its menus shows, so that the way back leads here.
class MenuDialog : public DialogBase {
protected:
    void OnStart() override;

private:
    Ref<Button> CloseButton;
};

}
