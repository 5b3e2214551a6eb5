#include "game/coop/invitation/invitation_helper.h"

#include "engine/app/engine.h"
#include "framework/core/exceptions.h"
#include "game/server/error_handler.h"
#include "game/server/server_api.h"

namespace Orvane::InvitationHelper {

namespace {

constexpr const char* loginIsOver = "11001";

struct Refused {
    std::string nonce;  // of the login that is over; before the first there is none either
};

}

bool ChangedNonce() { return Own<Refused>().nonce == ServerAPI::Nonce(); }

void TellIfLoginIsOver(const std::exception_ptr& error)
{
    if (ChangedNonce() || GetRootCauseMessage(error) != loginIsOver) return;
    Own<Refused>().nonce = ServerAPI::Nonce();
    errors::HandleAside(error, false).Subscribe().Detach();
}

}
