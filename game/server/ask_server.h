#pragma once

#include "game/server/error_handler.h"
#include "game/ui/orvane_loading.h"

namespace Orvane {

// A call that the player waits for: the overlay is up meanwhile, and he reads what went wrong.
//
//     const auto reply = co_await AskServer([] { return ServerAPI::GetInformationListAsObservable(); });
template<class F> auto AskServer(F call)
{
    return HandleExceptionNext(OrvaneLoading::OrvaneWaitForCompleted(std::move(call)));
}

}
