#pragma once

#include <string>

#include "game/server/backend_auth_service.h"

namespace Orvane {

// How players log in: gv's Authenticator. A new one gets an account without being asked for anything. It is bound at
// once to its id and a password, with which he can take it over on another device.
//
// A custom id is a key to the account, and this device always keeps one that opens it: a new key is linked and stored
// before the former one is given up, whatever happens in between. Former keys are noted until the service has
// acknowledged that they open nothing any more.
class OrvaneAuthenticator : public IBackendAuthenticator {
public:
    static constexpr const char* Anonymous_ID = "AnonymousID";
    static constexpr const char* Account_ID = "AccountID";
    static constexpr const char* Account_Password = "AccountPassword";
    static constexpr const char* Starter_Character_ID = "CHR1008001";
    static constexpr const char* Starter_User_Name = "ソラボル";

    std::string Name() const override { return "Orvane"; }
    const std::string& DisplayName() const { return BackendAuthService::Instance().DisplayName; }

    std::string AnonymousID() const;  // of an account that isn't bound yet
    std::string AccountID() const;
    std::string AccountPassword() const;
    bool WasSetAnonymousID() const;
    bool WasSetPassword() const;

    // What fails here has been shown to the player, but for a transfer: there the caller does it.
    Stream<LoginResult> Authenticate(Accounts::LoginInformation information) override;
    Flow<LoginResult> Transfer(std::string userID, std::string password);  // takes the account over to this device
    Stream<Unit> ResetPassword();

    Stream<std::string> UpdateUserTitleDisplayName(const std::string& name);
    static std::string GeneratePassword();

    Life life;

private:
    Flow<LoginResult> LogInToAccount(Accounts::LoginInformation information);
    Flow<LoginResult> LogInAsGuest(Accounts::LoginInformation information);
    Flow<LoginResult> Welcome(LoginResult newPlayer);
    Flow<Unit> ChangeKey(std::string accountID, std::string formerKey);
    Flow<Unit> DropFormerKeys();
};

}
