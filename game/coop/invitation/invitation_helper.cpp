#include "game/coop/invitation/invitation_helper.h"

#include "engine/app/engine.h"
#include "game/server/error_handler.h"
#include "game/server/exceptions.h"
#include "game/server/server_api.h"

namespace Orvane::InvitationHelper {

namespace {

struct Refused {
    std::string nonce;  // of the login that is over; before the first there is none either
};

}

bool ChangedNonce() { return Own<Refused>().nonce == ServerAPI::Nonce(); }

void TellIfLoginIsOver(const std::exception_ptr& error)
{
    if (ChangedNonce() || RefusalOf(error) != Server::Refusal::SessionOver) return;
    Own<Refused>().nonce = ServerAPI::Nonce();
    errors::HandleAside(error, false).Subscribe().Detach();
}

}
