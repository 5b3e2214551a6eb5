/*
 * Loads the template's page into the view at the start and binds the close button.
 */
#include "game/ui/web_view_dialog.h"

#include "engine/ui/button.h"
#include "game/ui/web_view_object.h"

namespace Orvane {

FIELDS(WebViewDialog, BASE(DialogBase), CloseButton, WebView, Html)

void WebViewDialog::OnStart()
{
    WebView->LoadHTML(Html);
    BindClose(CloseButton);
}

}
