#include "game/server/web_request.h"

#include "engine/core/text.h"
#include "framework/core/logging.h"

namespace Orvane {

namespace {

const EventId webRequests{30000};

bool IsTimeout(const net::HttpReply& reply)
{
    return ToLower(reply.Error).find("request timeout") != std::string::npos;
}

}

Stream<std::string> SendAsObservable(net::HttpRequest request)
{
    return Defer([request = std::move(request)] {
        Logging::LogTrace(webRequests, "{0} {1}", request.Method, request.Address);  // bodies hold secrets
        return net::Send(request).Map([](const net::HttpReply& reply) {
            if (reply.Outcome == net::HttpOutcome::Success) return reply.Body;
            Logging::LogError(webRequests, "Message={0}", reply.Error);
            if (IsTimeout(reply)) throw TimeoutException(reply.Error);
            throw BrindleHostWebRequestException(reply);
        });
    });
}

}
