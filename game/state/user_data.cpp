/*
 * Takes the player's ID and name from the account service, so UserData holds no copy.
 */
#include "game/data/user/user_data.h"

#include "game/server/backend_auth_service.h"

namespace Orvane {

const std::string& UserData::UserID() const { return BackendAuthService::Instance().BackendID(); }

const std::string& UserData::Name() const { return BackendAuthService::Instance().DisplayName; }

}
