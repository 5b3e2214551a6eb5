/*
 * Closes the dialog and, on confirmation, opens the support desk's form with subject and text
 * filled in.
 */
#include "game/ui/delete_account_dialog.h"

#include "engine/app/content.h"
#include "engine/core/encoding.h"
#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "game/state/gv.h"
#include "game/ui/outside_pages.h"

namespace Orvane {

FIELDS(DeleteAccountDialog, BASE(DialogBase), ComfirmButton, CloseButton, CrossButton)

namespace {

// The support desk's forms, which differ for each deployment.
struct SupportDesk {
    std::string DeletionFormID;
};
FIELDS(SupportDesk, DeletionFormID)

std::string RequestAddress()
{
    // SupportQuery is added as it comes, so it has to be in query form already, while the other
    // values are escaped here.
    return Format("{0}?ticket_form_id={1}&tf_subject={2}&tf_description={3}&{4}", gv::Instance().ContactUsURL,
                  EscapeUri(Settings<SupportDesk>("Configurations/SupportDesk").DeletionFormID),
                  EscapeUri("アカウント削除申請"), EscapeUri("アカウント削除を希望します"), SupportQuery());
}

}

void DeleteAccountDialog::OnStart()
{
    // Close yields as soon as the closing motion has begun, so the page opens without waiting for
    // its end.
    Bind(ComfirmButton, MenuButtonType::Ok,
         [this] { return Close(Cause::Complete).Do([](Unit) { OpenPage(RequestAddress()); }); });
    BindClose(CloseButton, MenuButtonType::Cancel, Cause::Complete);
    BindClose(CrossButton, MenuButtonType::CloseWindow, Cause::Complete);
}

}
