/*
 * Logs the player in to the backend with a custom id: account id and password joined if both are
 * stored, otherwise an anonymous id, made up on first use. A guest login goes straight on to
 * ChangeKey, which links a key of the first kind and turns the anonymous id into a former key. The
 * preferences are the state these steps share, and they must reach the disk before a former key is
 * unlinked. Keys that couldn't be unlinked wait there in a list, which the next account login
 * works through.
 */
#include "game/server/orvane_authenticator.h"

#include <algorithm>

#include "engine/core/guid.h"
#include "engine/core/text.h"
#include "framework/prefs/player_prefs.h"
#include "game/data/helpers/texts.h"
#include "game/server/backend_api.h"
#include "game/server/backend_exceptions.h"
#include "game/server/error_handler.h"
#include "game/server/exceptions.h"

namespace Orvane {

namespace Prefs = PlayerPrefsStaticInstance;

namespace {

constexpr const char* formerKeys = "FormerAccountKeys";
constexpr const char* movedAway =
    "このアカウントは、別の端末に\n引き継がれました。\n"
    "この端末では、はじめから遊べます。\n"
    "前のデータは、タイトルの\n「データ引き継ぎ」で取りもどせます。";

template<class S> auto Handled(const S& source, std::optional<ErrorMessages::Overrider> overrider = {})
{
    return HandleExceptionNext(BackendRethrow(source), overrider);
}

// A key that isn't on the disk is lost with the process, and with it the account.
void SaveKeys()
{
    if (!Prefs::Save()) throw OrvaneClientBaseException(ErrorMessages::DiskFull);
}

// It has moved to another device. Without a login this one would never come to the title, where the player can take it
// back.
Flow<Unit> ForgetAccount()
{
    // The error is made up here to have the handler show movedAway. Its failure is then swallowed,
    // or the flow would end before the keys are deleted.
    const auto told = Throw<Unit>(OrvaneClientBaseException(ErrorMessages::AccountNotFound));
    co_await HandleExceptionNext(told, movedAway).Catch([] { return ReturnUnit(); });
    for (const auto* key : {OrvaneAuthenticator::Account_ID, OrvaneAuthenticator::Account_Password, formerKeys}) {
        Prefs::DeleteKey(key);
    }
}

std::vector<std::string> FormerKeys() { return Split(Prefs::GetString(formerKeys), "\n", true); }
void SetFormerKeys(const std::vector<std::string>& keys) { Prefs::SetString(formerKeys, Join("\n", keys)); }

}

std::string OrvaneAuthenticator::AnonymousID() const { return Prefs::GetString(Anonymous_ID); }
std::string OrvaneAuthenticator::AccountID() const { return Prefs::GetString(Account_ID); }
std::string OrvaneAuthenticator::AccountPassword() const { return Prefs::GetString(Account_Password); }
bool OrvaneAuthenticator::WasSetAnonymousID() const { return Prefs::HasKey(Anonymous_ID); }
bool OrvaneAuthenticator::WasSetPassword() const { return Prefs::HasKey(Account_ID) && !AccountPassword().empty(); }

std::string OrvaneAuthenticator::GeneratePassword() { return EtcHelper::GetAccountBindPassword(); }

// ---- Login

Stream<LoginResult> OrvaneAuthenticator::Authenticate(Accounts::LoginInformation information)
{
    information.PlayerProfile = true;  // who has no name in it counts as new
    // Deferred so that the stored keys are looked at on subscription: another try after a guest
    // login whose ChangeKey got through takes the account path.
    return Defer([this, information] {
        return Stream<LoginResult>(WasSetPassword() ? LogInToAccount(information) : LogInAsGuest(information));
    });
}

Flow<LoginResult> OrvaneAuthenticator::LogInToAccount(Accounts::LoginInformation information)
{
    bool isLost = false;
    const auto key = AccountID() + AccountPassword();
    // AccountNotFound is caught inside Handled, before it could be shown as an ordinary failure.
    // The empty result put in its place merely lets the flow go on to the check of isLost; other
    // errors pass through to the handler.
    auto login = co_await Handled(
        BackendAPI::LoginWithCustomID({.CustomID = key, .Information = information})
            .CatchAll([&isLost](const std::exception_ptr& error) -> std::optional<Stream<LoginResult>> {
                const auto* known = As<BrindleBackendErrorException>(error);
                isLost = known && known->BackendError.Number == Accounts::ErrorNumber::AccountNotFound;
                return isLost ? std::optional(Return(LoginResult())) : std::nullopt;
            }));
    if (isLost) {
        co_await ForgetAccount();
        co_return co_await LogInAsGuest(information);
    }

    const auto name = login.PlayerProfile ? login.PlayerProfile->DisplayName : "";
    if (name.empty()) {
        login = co_await Handled(Welcome(login));
    } else {
        BackendAuthService::Instance().DisplayName = name;
    }
    // Takes up unlinking that an earlier run left undone. The login doesn't wait for it.
    DropFormerKeys().Subscribe().AddTo(life);
    co_return login;
}

Flow<LoginResult> OrvaneAuthenticator::LogInAsGuest(Accounts::LoginInformation information)
{
    // A stored id was saved by a run that didn't get through ChangeKey. Its account exists, so
    // none is created for it.
    const bool isNew = !WasSetAnonymousID();
    const auto id = isNew ? Guid::NewGuid().ToString() : AnonymousID();
    auto login = co_await Handled(
        BackendAPI::LoginWithCustomID({.CustomID = id, .CreateAccount = isNew, .Information = information}));
    login = co_await Handled(Welcome(login));

    // Saved before the account key is linked: if ChangeKey fails, the next login finds this id and
    // comes back to the same account.
    Prefs::SetString(Anonymous_ID, id);
    co_await Handled(Start(&SaveKeys));
    co_await Handled(ChangeKey(login.PlayerID, ""));
    co_return login;
}

Flow<LoginResult> OrvaneAuthenticator::Welcome(LoginResult newPlayer)
{
    const std::string character = Starter_Character_ID;
    co_await BackendAPI::UpdateAvatarUrl({character + "," + character});
    const auto name = co_await UpdateUserTitleDisplayName(Starter_User_Name);
    // The result was fetched before the name was set, so the name is entered by hand for the
    // caller.
    if (newPlayer.PlayerProfile) newPlayer.PlayerProfile->DisplayName = name;
    co_return newPlayer;
}

Stream<std::string> OrvaneAuthenticator::UpdateUserTitleDisplayName(const std::string& name)
{
    return BackendAuthService::Instance().UpdateUserTitleDisplayName(name);
}

// ---- Keys

Flow<LoginResult> OrvaneAuthenticator::Transfer(std::string userID, std::string password)
{
    // Joined as in ChangeKey, id first: "A1" and "x9" give "A1x9". A wrong pair fails at the
    // login, before a stored key is touched.
    const auto key = userID + password;
    const auto login = co_await BackendAPI::LoginWithCustomID(
        {.CustomID = key, .Information = BackendAuthService::DefaultInfoRequestParams});
    // The key just used becomes a former one and is unlinked, so a device that still has it can't
    // log in with it any more.
    co_await ChangeKey(userID, key);
    BackendAuthService::Instance().DisplayName = login.PlayerProfile ? login.PlayerProfile->DisplayName : "";
    co_return login;
}

Stream<Unit> OrvaneAuthenticator::ResetPassword()
{
    return Defer([this] { return Handled(ChangeKey(AccountID(), AccountID() + AccountPassword())); });
}

Flow<Unit> OrvaneAuthenticator::ChangeKey(std::string accountID, std::string formerKey)
{
    const auto password = GeneratePassword();
    // Linking comes first: if it fails, the stored keys are still the old ones and still open the
    // account.
    co_await BackendAPI::LinkCustomID({.CustomID = accountID + password});

    auto former = FormerKeys();
    if (!formerKey.empty()) former.push_back(formerKey);
    // Has to be noted before it is deleted below, or nothing would be left to unlink it by.
    if (WasSetAnonymousID()) former.push_back(AnonymousID());
    SetFormerKeys(former);
    Prefs::SetString(Account_ID, accountID);
    Prefs::SetString(Account_Password, password);
    Prefs::DeleteKey(Anonymous_ID);
    SaveKeys();

    co_await DropFormerKeys();
}

// What can't be done now is done after the next login. As long as the disk still has a former key, it must open.
Flow<Unit> OrvaneAuthenticator::DropFormerKeys()
{
    if (!Prefs::Save()) co_return;
    // Goes through a copy, and reads the list anew after each wait, since it may have changed
    // meanwhile. With "a" and "b" listed, unlinking "a" stores "b".
    for (const auto& key : FormerKeys()) {
        try {
            co_await BackendAPI::UnlinkCustomID({key});
        } catch (const BrindleBackendErrorException& e) {
            // AccountNotFound means that the key opens nothing already, so it is struck off like
            // an unlinked one. Another backend error ends the run, with this key and those after
            // it still listed.
            if (e.BackendError.Number != Accounts::ErrorNumber::AccountNotFound) co_return;
        }
        auto left = FormerKeys();
        std::erase(left, key);
        SetFormerKeys(left);
    }
    Prefs::Save();
}

}
