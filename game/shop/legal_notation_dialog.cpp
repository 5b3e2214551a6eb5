/*
 * Wires the two buttons that close the legal notices and opens them on page 0.
 */
#include "game/shop/legal_notation_dialog.h"

#include "engine/ui/button.h"
#include "game/ui/tab_pages.h"

namespace Orvane {

FIELDS(LegalNotationDialog, BASE(DialogBase), CancelButton, CloseButton, WindowSwitcher)

void LegalNotationDialog::OnStart()
{
    BindClose(CancelButton, MenuButtonType::CloseWindow, Cause::Complete);
    BindClose(CloseButton);
}

Stream<Unit> LegalNotationDialog::Open()
{
    return Defer([this] {
        // Chosen before the base opens, so the page left last isn't shown.
        WindowSwitcher->Show(0);
        return DialogBase::Open();
    });
}

}
