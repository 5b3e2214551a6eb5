#pragma once

#include <exception>
#include <optional>

#include "engine/rx/stream.h"
#include "framework/names.h"

// Players leave word for each other's teams on the server, and learn of it by asking again and again.
namespace Orvane::InvitationHelper {

// Whether the player is logged in here no longer, because he has meanwhile logged in elsewhere. Then nobody asks any
// more, until he does so here anew.
bool ChangedNonce();

void TellIfLoginIsOver(const std::exception_ptr& error);

// One of many questions. A failure yields none, for the next may succeed; only the end of the login is told.
template<class T> Stream<std::optional<T>> AskQuietly(const Stream<T>& question)
{
    return question.Map([](const T& reply) { return std::optional(reply); })
        .CatchAll([](const std::exception_ptr& error) {
            TellIfLoginIsOver(error);
            return std::optional(Return(std::optional<T>()));
        })
        .DefaultIfEmpty({});
}

}
