/*
 * Moves the player to the title scene or to the store, and reads the title data that holds the
 * store's address. The lookup of one key goes through the lookup of several and picks its entry
 * from the map.
 */
#include "game/ui/navigation.h"

#include "engine/app/open_address.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/server/backend_api.h"
#include "game/server/error_handler.h"
#include "game/ui/fade_controller.h"
#include "game/ui/message_box.h"

namespace Orvane::EtcHelper {

Stream<Unit> TransitionToTitle()
{
    return SceneTransitionController::Transition("Caution", std::make_shared<FadeColorTransitionController>());
}

Subscription TransitionToStore()
{
    // Subscribed here, so the request starts without further steps by the caller. Disposing the
    // returned subscription before the address arrives keeps the store from opening.
    return HandleExceptionComplete(GetTitleDataJSON("GOOGLEPLAY_STORE_SITE_URL"))
        .Subscribe([](const std::string& address) {
            // Nobody may lead players elsewhere on the way.
            if (ToLower(address).starts_with("http://")) return LogWarning("This is no store: " + address);
            OpenStore(address);
        });
}

void OpenStore(const std::string& address)
{
    OpenAddress(address,
                [] { MessageBox::Confirm("確認", "この端末では、ストアを開けませんでした。").Subscribe().Detach(); });
}

Stream<std::string> GetTitleDataJSON(const std::string& key)
{
    return GetTitleDataJSON(std::vector{key}).Map([key](const std::map<std::string, std::string>& data) {
        const auto found = data.find(key);
        // Thrown inside Map, this reaches the subscriber as an error of the stream, not the caller
        // of GetTitleDataJSON as an exception.
        if (found == data.end()) throw KeyNotFoundException("there is no title data \"" + key + "\"");
        return found->second;
    });
}

Stream<std::map<std::string, std::string>> GetTitleDataJSON(std::vector<std::string> keys)
{
    return BackendAPI::GetTitleData({std::move(keys)}).Map([](const Accounts::GetTitleDataResult& result) {
        return result.Data;
    });
}

}
