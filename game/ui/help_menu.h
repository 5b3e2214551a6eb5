#pragma once

#include "game/ui/exclusive_button_block_ui.h"
#include "game/ui/loadable_menu.h"

namespace Orvane {

// A page of text. All of it is in its template.
class HelpMenu : public ExclusiveButtonBlockUI, public ILoadableMenu {};

}
