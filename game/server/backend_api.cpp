#include "game/server/backend_api.h"

#include "engine/app/engine.h"
#include "engine/core/json.h"
#include "framework/core/logging.h"
#include "framework/rx/observable.h"
#include "game/server/backend_exceptions.h"
#include "game/server/server_settings.h"
#include "game/server/web_request.h"

namespace Orvane::BackendAPI {

namespace {

constexpr std::string_view login = "LoginWithCustomID";

template<class E> E Logged(E error, const std::string& code)
{
    Logging::LogError("Handle Error (Code={0})", code);
    return error;
}

BrindleBackendExceptionException Impossible(BackendExceptionCode code, const char* message)
{
    return Logged(BrindleBackendExceptionException(code, message), Name(code));
}

// Whoever stands between may answer as well, with something else than the service's record.
BrindleBackendErrorException ErrorOf(const BrindleHostWebRequestException& failed)
{
    Accounts::Error error{Accounts::ErrorNumber::ConnectionError, "ConnectionError", failed.Message()};
    if (!failed.Error.empty()) {
        try {
            error = FromJson<Accounts::Error>(failed.Error, "the account service's error");
        } catch (const FormatException&) {
        }
    }
    return Logged(BrindleBackendErrorException(error), Name(error.Number));
}

BrindleBackendErrorException ErrorOf(const TimeoutException& failed)
{
    return Logged(
        BrindleBackendErrorException({Accounts::ErrorNumber::ConnectionError, "ConnectionError", failed.Message()}),
        "ConnectionError");
}

Stream<std::string> Call(const char* function, std::string contents)
{
    auto request = PostJson(Own<ServerSettings>().Address + "/Account/api/" + function, std::move(contents));
    if (function != login) request.Headers.emplace_back(Accounts::TicketHeader, Current().SessionTicket);
    return SendAsObservable(std::move(request))
        .Rethrow<BrindleHostWebRequestException>([](const auto& failed) { return ErrorOf(failed); })
        .Rethrow<TimeoutException>([](const auto& failed) { return ErrorOf(failed); });
}

template<class Asked> std::string Prepare(Asked& request)
{
    if (!IsLoggedIn()) throw Impossible(BackendExceptionCode::NotLoggedIn, "Must be logged in to call method");
    return ToJson(request);
}
std::string Prepare(Accounts::LoginWithCustomIDRequest& request)
{
    if (request.TitleID.empty()) request.TitleID = Current().TitleID;
    if (request.TitleID.empty()) throw Impossible(BackendExceptionCode::TitleNotSet, "No title is set");
    return ToJson(request);
}

template<class Result> Told<Result> Read(const std::string& json)
{
    auto result = FromJson<Result>(json, "the account service");
    if constexpr (std::is_same_v<Result, Accounts::LoginWithCustomIDResult>) {
        Current().PlayerID = result.PlayerID;
        Current().SessionTicket = result.SessionTicket;
    }
    if constexpr (std::is_empty_v<Result>) {
        return {};
    } else {
        return result;
    }
}

}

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

}
