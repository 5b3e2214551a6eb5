/*
 * Closes the dialog and, by two of its three buttons, then opens a page: the store or the support
 * desk follows as a side effect of the closing stream.
 */
#include "game/home/promote_review_dialog.h"

#include "engine/ui/button.h"
#include "game/state/gv.h"
#include "game/ui/navigation.h"
#include "game/ui/outside_pages.h"

namespace Orvane {

FIELDS(PromoteReviewDialog, BASE(DialogBase), ComfirmButton, CloseButton, CrossButton)

void PromoteReviewDialog::OnStart()
{
    // Copied into the handlers, since this local is gone when a button is tapped.
    const auto close = [this] { return Close(Cause::Complete); };
    Bind(ComfirmButton, MenuButtonType::Common,
         [close] { return close().Do([](Unit) { EtcHelper::OpenStore("market://details?id=com.nimbra.skyvault"); }); });
    Bind(CloseButton, MenuButtonType::Return,
         [close] { return close().Do([](Unit) { OpenPage(gv::Instance().ContactUsURL + "?" + SupportQuery()); }); });
    Bind(CrossButton, MenuButtonType::Return, close);
}

}
