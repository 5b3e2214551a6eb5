/*
 * Builds JSON posts for the game's services and sends requests as streams, in which a failed
 * exchange becomes an exception.
 */
#include "game/server/web_request.h"

#include "engine/app/engine.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/server/server_settings.h"

namespace Orvane {

namespace {

bool IsTimeout(const net::HttpReply& reply)
{
    // A timeout is told from other failures by the error's text alone, in upper or lower case:
    // "Request timeout" matches.
    return ToLower(reply.Error).find("request timeout") != std::string::npos;
}

}

net::HttpRequest PostJson(std::string address, std::string json)
{
    const auto& settings = Own<ServerSettings>();
    return {.Method = "POST",
            .Address = std::move(address),
            .Headers = {{"Content-Type", "application/json"}},
            .Body = std::move(json),
            .Timeout = 10,
            .Authority = settings.Authority,
            .PublicKey = settings.PublicKey};
}

Stream<std::string> SendAsObservable(net::HttpRequest request)
{
    // Each subscription logs and sends the request anew, so subscribing again is a retry.
    return Defer([request = std::move(request)] {
        Log(LogLevel::Trace, request.Method + " " + request.Address);  // bodies hold secrets
        // A warning and no more: the request still goes out.
        if (ToLower(request.Address).starts_with("http://")) {
            LogOnce(LogLevel::Warning, "Trying to communicate via HTTP instead of HTTPS.");
        }
        return net::Send(request).Map([](const net::HttpReply& reply) {
            if (reply.Outcome == net::HttpOutcome::Success) return reply.Body;
            LogError("Message=" + reply.Error);
            // Tested first, or a timeout would be thrown as a general web request failure.
            if (IsTimeout(reply)) throw TimeoutException(reply.Error);
            throw BrindleHostWebRequestException(reply);
        });
    });
}

}
