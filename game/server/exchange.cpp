/*
 * Sends one request to the game's server and yields the text of the reply. Exchange does its work
 * on subscription: it takes an id, merges envelope and request into one JSON object, calls the
 * function and checks the server's version before anything reaches the caller. RequestIDs is
 * shared by all exchanges, so RepeatRequest affects whichever is subscribed next.
 */
#include "game/server/exchange.h"

#include <map>

#include "engine/app/engine.h"
#include "engine/core/guid.h"
#include "engine/core/json.h"
#include "engine/core/text.h"
#include "framework/core/version.h"
#include "game/data/server/envelope.h"
#include "game/server/backend_auth_service.h"
#include "game/server/cloud_functions.h"
#include "game/server/server_settings.h"
#include "game/server/web_request.h"

namespace Orvane {

namespace {

constexpr Version SupportedServerVersion{1, 0};
constexpr int tries = 3;
constexpr double pauseAfterFailure = 1;  // seconds

struct RequestIDs {
    std::string next;                         // empty: a new one
    std::map<std::string, std::string> last;  // by function
};

std::string NextRequestID(const std::string& function)
{
    auto& ids = Own<RequestIDs>();
    // Empties the field in the same step, so a repeated id serves for one exchange only.
    auto id = std::exchange(ids.next, "");
    if (id.empty()) id = Guid::NewGuid().ToString();
    return ids.last[function] = id;
}

// Looks at nothing but the version: the rest may be of a form that this app can't read.
void CheckServerVersion(const std::string& reply)
{
    const auto text = FromJson<Server::FromServer>(reply, "reply").Version;
    const auto version = ToVersion(text);
    // Compares major and minor alone: 1.0.7 passes, 1.1.0 is refused, and older servers are
    // accepted.
    if (Version{version.Major, version.Minor} <= SupportedServerVersion) return;
    throw BrindleNotSupportedVersionException(
        Format("Version Validate: App={0}, Server={1}", SupportedServerVersion.ToString(), text));
}

// Gives up at once on errors of any other kind.
template<class E> auto AfterPause(double seconds)
{
    return [seconds](const std::exception_ptr& error) -> std::optional<Stream<Unit>> {
        if (!As<E>(error)) return std::nullopt;
        return seconds > 0 ? Timer(seconds, Clock::Real).ToUnit() : ReturnUnit();
    };
}

// The fields of both in one object.
std::string PutIntoEnvelope(const Server::ToServer& envelope, const std::string& request)
{
    auto text = ToJson(envelope);
    // An empty request would leave a comma before the closing brace.
    if (request == "{}") return text;
    // Overwrites the closing brace, and the request follows without its opening one: {"a":1} and
    // {"b":2} become {"a":1,"b":2}.
    text.back() = ',';
    return text.append(request, 1);
}

}

Stream<std::string> Exchange(std::string family, std::string function, std::string nonce, std::string request)
{
    return Defer([=] {
        const Server::ToServer envelope{{Engine::Current().Settings().version},
                                        BackendAuthService::Instance().BackendID(),
                                        Models::Platform::Android,
                                        nonce,
                                        NextRequestID(function)};
        return CloudFunctions::CallAsObservable(Own<ServerSettings>().Address + family, function,
                                                PutIntoEnvelope(envelope, request))
            .Do(&CheckServerVersion)
            .CatchAll([](const std::exception_ptr& error) -> std::optional<Stream<std::string>> {
                // Has to come before the retries, which look for the bare cause and not for its
                // wrapper. The id was taken outside them, so each try carries the same one.
                if (!As<BrindleCloudFunctionsErrorException>(error)) return std::nullopt;
                return Throw<std::string>(GetRootCauseException(error));
            })
            .Retry(tries, AfterPause<TimeoutException>(0))
            .Retry(tries, AfterPause<BrindleHostWebRequestException>(pauseAfterFailure));
    });
}

void RepeatRequest(const std::string& id) { Own<RequestIDs>().next = id; }
// Empty for a function that wasn't called yet.
std::string LastRequestID(const std::string& function) { return Own<RequestIDs>().last[function]; }

}
