#pragma once

#include <string>

#include "engine/rx/flow.h"
#include "game/data/server/account_service.h"

namespace Orvane {

using LoginResult = Accounts::LoginWithCustomIDResult;

// A way to log in.
class IBackendAuthenticator {
public:
    virtual ~IBackendAuthenticator() = default;
    virtual std::string Name() const = 0;
    virtual Stream<LoginResult> Authenticate(Accounts::LoginInformation information) = 0;
};

// Knows who is logged in to the account service. It can log in by itself with a secret that it left on this device the
// last time; the game's own way is OrvaneAuthenticator.
class BackendAuthService {
public:
    static BackendAuthService& Instance();

    static constexpr Accounts::LoginInformation DefaultInfoRequestParams{true, true, true};

    std::string DisplayName;
    const std::string& BackendID() const;  // empty before a login
    bool IsLoggedIn() const;

    std::string SessionID() const;
    bool IsValidSessionID() const;
    void ClearSession();  // called by nobody yet

    // With the stored session; without one by the given way, and then there is one for the next time.
    Stream<LoginResult> Authenticate(IBackendAuthenticator& authenticator);  // which lives as long as this
    Stream<LoginResult> AuthenticateWithSessionID();
    Flow<Unit> CreateNewSession(std::string name, bool forceLink);

    Stream<std::string> UpdateUserTitleDisplayName(const std::string& name);  // of 3 to 25 characters

    Life life;
};

}
