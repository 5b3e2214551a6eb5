/*
 * Logs the player in with an id kept in the player prefs or, where none is stored, through the
 * given authenticator, after which a new id is linked to the account and stored. Who is logged in
 * isn't kept here but read from the context of BackendAPI; only the display name is held, and both
 * a login and a renaming set it.
 */
#include "game/server/backend_auth_service.h"

#include "engine/app/engine.h"
#include "engine/core/guid.h"
#include "engine/core/text.h"
#include "framework/prefs/player_prefs.h"
#include "game/server/backend_api.h"
#include "game/server/backend_exceptions.h"

namespace Orvane {

namespace {

constexpr const char* sessionKey = "BackendIDPassGuid";
constexpr const char* nameKey = "BackendAuthService.AuthName";

}

BackendAuthService& BackendAuthService::Instance() { return Own<BackendAuthService>(); }

const std::string& BackendAuthService::BackendID() const { return BackendAPI::Current().PlayerID; }
bool BackendAuthService::IsLoggedIn() const { return BackendAPI::IsLoggedIn(); }

std::string BackendAuthService::SessionID() const { return PlayerPrefsStaticInstance::GetString(sessionKey); }
bool BackendAuthService::IsValidSessionID() const { return !IsBlank(SessionID()); }
void BackendAuthService::ClearSession() { PlayerPrefsStaticInstance::DeleteKey(sessionKey); }

Stream<LoginResult> BackendAuthService::Authenticate(IBackendAuthenticator& authenticator)
{
    return Defer([this, way = &authenticator] {
               // Looked up at each subscription. A stored id settles the way: if the service
               // refuses it, that error is passed on and the authenticator isn't asked.
               if (IsValidSessionID()) return AuthenticateWithSessionID();
               return way->Authenticate(DefaultInfoRequestParams).FlatMap([this, way](const LoginResult& login) {
                   // The login is passed on only once the new id is linked and stored, so a failed
                   // link fails the whole stream. Linking needs a ticket, so the authenticator
                   // must have logged in through BackendAPI by then.
                   return Stream<Unit>(CreateNewSession(way->Name(), true)).To(login);
               });
           })
        .Do([this](const LoginResult& login) {
            // Without a profile the name becomes empty, so that none is left from an earlier
            // login.
            DisplayName = login.PlayerProfile ? login.PlayerProfile->DisplayName : "";
        });
}

Stream<LoginResult> BackendAuthService::AuthenticateWithSessionID()
{
    return Defer([this] {
        // Checked here too, because this can be called without Authenticate.
        if (!IsValidSessionID()) throw BrindleBackendInternalException("セッション情報が保存されていません。");
        return BackendAPI::LoginWithCustomID({.CustomID = SessionID(), .Information = DefaultInfoRequestParams});
    });
}

// Only what the service has acknowledged is stored: an id that it never heard of would keep the player out.
Flow<Unit> BackendAuthService::CreateNewSession(std::string name, bool forceLink)
{
    const auto id = Guid::NewGuid().ToString();
    co_await BackendAPI::LinkCustomID({id, forceLink});
    PlayerPrefsStaticInstance::SetString(sessionKey, id);
    // The name is used after the wait for the service, so the coroutine holds it by value; a
    // reference could dangle by now.
    PlayerPrefsStaticInstance::SetString(nameKey, name);
    PlayerPrefsStaticInstance::Save();
}

Stream<std::string> BackendAuthService::UpdateUserTitleDisplayName(const std::string& name)
{
    return Defer([this, name] {
        const auto length = Utf16Length(name);
        // Both limits are allowed. UTF-16 units are counted, so two kana give 2 and are refused,
        // while two emoji outside the basic plane give 4 and pass.
        if (length < 3 || length > 25) {
            throw BrindleBackendInternalException("ユーザー名は3文字以上25文字以下にしてください。");
        }
        // What is kept is the name in the service's reply, not the one asked for; after an error
        // the old one stays.
        return BackendAPI::UpdateUserTitleDisplayName({name}).Map(
            [this](const auto& result) { return DisplayName = result.DisplayName; });
    });
}

}
