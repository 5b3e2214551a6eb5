/*
 * Hands web requests for one address to the services and turns what they answer into local
 * replies.
 */
#include "service/embedded/in_process.h"

#include "engine/web/http.h"

namespace service {

void AnswerInProcess(const std::string& address, std::shared_ptr<Services> services)
{
    // The handler shares ownership of the services, which keeps them alive as long as it exists.
    engine::net::Serve(address, [services](const engine::net::HttpRequest& request, const std::string& path) {
        auto reply = services->Answer({request.Method, path, request.Headers, request.Body, ""});
        return engine::net::LocalReply{reply.Status, std::move(reply.Body), reply.Delay};
    });
}

}
