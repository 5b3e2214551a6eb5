#pragma once

#include <exception>
#include <optional>
#include <string>

#include "engine/rx/stream.h"
#include "game/server/error_messages.h"

// The one place where failures become messages for the player. A screen puts one of these behind what may fail:
//
//     co_await HandleExceptionNext(ServerAPI::BuyAsObservable(request));
//
// The player reads what has happened. Then either the error goes on to the caller, who stays on his screen, or the game
// returns to the title and the caller's stream ends without a word.
//
// All of them catch errors of type E alone, by default every one.
namespace Orvane {

// What the player is told of an error. What caused it decides, not what it is wrapped in.
ErrorMessages::ErrorInfomation GetErrorMessage(const std::exception_ptr& error,
                                               std::optional<ErrorMessages::Overrider> overrideMessage = {});

namespace errors {

using Overrider = std::optional<ErrorMessages::Overrider>;

// None of them yields a value. Without a text it is that of the error.
Stream<Unit> Handle(const std::exception_ptr& error, const Overrider& overrideMessage,
                    const std::optional<std::string>& text);
Stream<Unit> HandleAside(const std::exception_ptr& error, bool withOwnTitle);  // ends at once
Stream<Unit> ReturnToTitle();
std::exception_ptr ToClientError(const std::exception_ptr& error);  // of the account service; others stay as they are

template<class E, class S, class T = rx::Element<S>>
Stream<T> CatchBy(const S& source, Function<Stream<Unit>(const std::exception_ptr&)> handle)
{
    return AsStream(source).CatchAll([handle](const std::exception_ptr& error) -> std::optional<Stream<T>> {
        if (!As<E>(error)) return std::nullopt;
        return handle(error).FlatMap([](Unit) { return Empty<T>(); });
    });
}

}

template<class E = std::exception, class S>
auto HandleExceptionNext(const S& source, std::optional<ErrorMessages::Overrider> overrideMessage = {})
{
    return errors::CatchBy<E>(source, [overrideMessage](const std::exception_ptr& error) {
        return errors::Handle(error, overrideMessage, std::nullopt);
    });
}
template<class E = std::exception, class S>
auto HandleExceptionNext(const S& source, const std::string& message,
                         std::optional<ErrorMessages::Overrider> overrideMessage = {})
{
    return errors::CatchBy<E>(source, [message, overrideMessage](const std::exception_ptr& error) {
        return errors::Handle(error, overrideMessage, message);
    });
}

// The caller's stream ends at once; what the player is told, and what follows, goes on by itself.
template<class E = std::exception, class S> auto HandleExceptionComplete(const S& source)
{
    return errors::CatchBy<E>(source,
                              [](const std::exception_ptr& error) { return errors::HandleAside(error, false); });
}
template<class E = std::exception, class S>
auto HandleExceptionComplete(const S& source, const std::string& /* not shown: the error has its own words */)
{
    return errors::CatchBy<E>(source, [](const std::exception_ptr& error) { return errors::HandleAside(error, true); });
}

// Whatever fails leads to the title.
template<class S> auto OnErrorTransitionToTitle(const S& source)
{
    return errors::CatchBy<std::exception>(source, [](const std::exception_ptr&) { return errors::ReturnToTitle(); });
}

// Errors of the account service become client errors, whose message is a code.
template<class S> auto BackendRethrow(const S& source)
{
    return errors::CatchBy<std::exception>(
        source, [](const std::exception_ptr& error) { return Throw<Unit>(errors::ToClientError(error)); });
}

}
