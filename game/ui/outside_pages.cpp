/*
 * Leads to web pages outside the game and builds the query for the support desk. OpenOutside
 * checks the address and asks the player, and calls OpenPage only after a yes; OpenPage itself
 * asks nothing.
 */
#include "game/ui/outside_pages.h"

#include "engine/app/engine.h"
#include "engine/app/open_address.h"
#include "engine/core/encoding.h"
#include "engine/core/log.h"
#include "engine/core/process.h"
#include "engine/core/text.h"
#include "game/server/backend_auth_service.h"
#include "game/state/gv.h"
#include "game/ui/message_box.h"

namespace Orvane {

void OpenPage(const std::string& address)
{
    const auto tell = [] {
        MessageBox::Confirm("確認", "この端末では、ブラウザを開けませんでした。").Subscribe().Detach();
    };
    // A failure can come as a false result or through the callback, and both give the same
    // message.
    if (!OpenAddress(address, tell)) tell();
}

Stream<Unit> OpenOutside(const std::string& address)
{
    if (!address.starts_with("https://") && !address.starts_with("http://")) {
        LogWarning("This is no web page: " + address);
        return ReturnUnit();
    }
    return MessageBox::Consent("確認", "ここから先は外部ブラウザに遷移します。\nよろしいですか？").Do([address](Unit) {
        OpenPage(address);
    });
}

std::string SupportQuery()
{
    const auto platform = gv::Instance().CurrentUser.MetaData.Platform;
    return Format("id={0}&app_version={1}&os={2}&device={3}", EscapeUri(BackendAuthService::Instance().BackendID()),
                  Engine::Current().Settings().version, platform == Models::Platform::iOS ? "iOS" : "Android",
                  EscapeUri(DeviceModel()));
}

}
