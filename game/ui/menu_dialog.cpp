/*
 * Ties the dialog's close button to closing when it starts.
 */
#include "game/ui/menu_dialog.h"

#include "engine/ui/button.h"

namespace Orvane {

FIELDS(MenuDialog, BASE(DialogBase), CloseButton)

void MenuDialog::OnStart() { BindClose(CloseButton); }

}
