#pragma once

#include <string>
#include <type_traits>
#include <vector>

#include "engine/rx/stream.h"
#include "game/data/server/account_service.h"

// The account service: who the player is, and what the others may see of him. One operation for each of its functions,
// called with each subscription, with a single result; one that tells nothing is a unit. Errors are those of
// backend_exceptions.h.
namespace Orvane::BackendAPI {

template<class Result> using Told = std::conditional_t<std::is_empty_v<Result>, Unit, Result>;

#define DECLARE(Name) Stream<Told<Accounts::Name##Result>> Name(Accounts::Name##Request request = {});
ACCOUNT_FUNCTIONS(DECLARE)
#undef DECLARE

// Who is logged in on this device. Start-up names the title before anything else is called.
struct Context {
    std::string TitleID;
    std::string PlayerID;
    std::string SessionTicket;
    std::vector<std::string> Rooms;  // as the login told
};
Context& Current();

inline bool IsLoggedIn() { return !Current().SessionTicket.empty(); }
Stream<Unit> OnLogin();  // once: now, or as soon as somebody is logged in
void StartClock();       // OrvaneDateTime's: it is set at the login, and every hour after

}
