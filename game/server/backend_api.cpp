/*
 * Makes each function of the account service a stream that posts a request as JSON, reads the
 * reply into a record and turns failed exchanges into one kind of error. The macro near the end
 * chains Prepare, Call and Read, and these share one Context: Read stores the ticket that a login
 * brings, and the other calls send it along. A login must therefore have been answered before any
 * other function is subscribed to.
 */
#include "game/server/backend_api.h"

#include "engine/app/engine.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "framework/clock/backend_chrono.h"
#include "framework/rx/observable.h"
#include "game/server/backend_exceptions.h"
#include "game/server/server_settings.h"
#include "game/server/web_request.h"

namespace Orvane::BackendAPI {

namespace {

constexpr std::string_view login = "LoginWithCustomID";

BrindleBackendExceptionException Impossible(BackendExceptionCode code, const char* message)
{
    const BrindleBackendExceptionException error(code, message);
    LogError("Handle Error (Code=" + Name(code) + ")", std::make_exception_ptr(error));
    return error;
}

BrindleBackendErrorException Refused(const Accounts::Error& error)
{
    LogError("Handle Error (Code=" + Name(error.Number) + ")");
    return BrindleBackendErrorException(error);
}

BrindleBackendErrorException Unanswered(const Exception& failed)
{
    return Refused({Accounts::ErrorNumber::ConnectionError, "ConnectionError", failed.Message()});
}

// Whoever stands between may answer as well, with something else than the service's record.
BrindleBackendErrorException ErrorOf(const BrindleHostWebRequestException& failed)
{
    // With no body there is nothing to read, so it counts as a connection error.
    if (failed.Error.empty()) return Unanswered(failed);
    Accounts::Error error;
    try {
        error = FromJson<Accounts::Error>(failed.Error, "the account service's error");
    } catch (const FormatException&) {
        // A body that doesn't parse ends the same way, with the message of the exchange and not
        // the parser's.
        return Unanswered(failed);
    }
    return Refused(error);
}

Stream<std::string> Call(const char* function, std::string contents)
{
    auto request = PostJson(Own<ServerSettings>().Address + "/Account/api/" + function, std::move(contents));
    // A login is what brings the ticket, so it goes out without one. As login is a string_view,
    // this compares the characters and not the pointers.
    if (function != login) request.Headers.emplace_back(Accounts::TicketHeader, Current().SessionTicket);
    return SendAsObservable(std::move(request))
        .Rethrow<BrindleHostWebRequestException>(&ErrorOf)
        .Rethrow<TimeoutException>(&Unanswered);
}

template<class Asked> std::string Prepare(Asked& request)
{
    if (!IsLoggedIn()) throw Impossible(BackendExceptionCode::NotLoggedIn, "Must be logged in to call method");
    return ToJson(request);
}
// Overload resolution prefers this to the template for a login. Otherwise the first login would
// fail with NotLoggedIn, since it would need the ticket that it is meant to fetch.
std::string Prepare(Accounts::LoginWithCustomIDRequest& request)
{
    // A title given in the request wins over the one in the context.
    if (request.TitleID.empty()) request.TitleID = Current().TitleID;
    if (request.TitleID.empty()) throw Impossible(BackendExceptionCode::TitleNotSet, "No title is set");
    return ToJson(request);
}

template<class Result> Told<Result> Read(const std::string& json)
{
    auto result = FromJson<Result>(json, "the account service");
    // Stored before the result is passed on: whoever receives it already finds IsLoggedIn true and
    // can make the next call.
    if constexpr (std::is_same_v<Result, Accounts::LoginWithCustomIDResult>) {
        Current().PlayerID = result.PlayerID;
        Current().SessionTicket = result.SessionTicket;
        Current().Rooms = result.Rooms;
    }
    if constexpr (std::is_empty_v<Result>) {
        return {};
    } else {
        return result;
    }
}

}

// Defer puts off Prepare until somebody subscribes, so a stream may be built before the login and
// used after it. If Prepare throws, Call isn't entered and nothing is sent. The name serves as the
// last part of the address too: LoginWithCustomID is posted to /Account/api/LoginWithCustomID.
#define DEFINE(Name)                                                                \
    Stream<Told<Accounts::Name##Result>> Name(Accounts::Name##Request request)      \
    {                                                                               \
        return Defer([request]() mutable { return Call(#Name, Prepare(request)); }) \
            .MapTo<Told<Accounts::Name##Result>>(&Read<Accounts::Name##Result>);    \
    }
ACCOUNT_FUNCTIONS(DEFINE)

Context& Current() { return Own<Context>(); }

Stream<Unit> OnLogin()
{
    return Defer([] { return IsLoggedIn() ? ReturnUnit() : Observable::WaitForTrue(&IsLoggedIn).First(); });
}

void StartClock()
{
    // GetTime needs a ticket like any call but the login, which is why the clock is handed OnLogin
    // along with it.
    BackendChrono::Start({&OnLogin, [] { return GetTime().Map([](const auto& result) { return result.Time; }); }});
}

}
