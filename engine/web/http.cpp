/*
 * Answers a request either from a server inside this process or over the network, and brings both
 * into the same HttpReply. Send wraps Route in Defer, so the choice is made anew at each
 * subscription. Route tries the registered servers first and passes the rest to Transfer only if
 * IsPrivate agrees. A timeout, a refused address and an absent server arrive as replies, not as
 * errors of the stream. The servers and the reachability test live in one Hosts, reached through
 * Own.
 */
#include "engine/web/http.h"

#include <ifaddrs.h>
#include <net/if.h>

#include <map>
#include <memory>
#include <ranges>

#include "engine/app/engine.h"
#include "engine/rx/time.h"
#include "engine/web/http_transfer.h"

namespace engine::net {

namespace {

struct Hosts {
    std::map<std::string, std::shared_ptr<LocalServer>> local;  // by address
    std::function<bool()> isReachable;
};

HttpReply Fail(std::string error) { return {HttpOutcome::ConnectionError, 0, std::move(error), ""}; }

Stream<HttpReply> Ask(const LocalServer& server, const HttpRequest& request, const std::string& path)
{
    const auto answer = server(request, path);
    HttpReply reply{HttpOutcome::Success, answer.Status, "", answer.Body};
    // A 404 keeps its body and gets the error "HTTP/1.1 404"; a 0 replaces the whole reply, which
    // still waits for the server's delay.
    if (answer.Status == 0) {
        reply = Fail("Cannot connect to destination host");
    } else if (answer.Status >= 400) {
        reply.Outcome = HttpOutcome::ProtocolError;
        reply.Error = "HTTP/1.1 " + std::to_string(answer.Status);
    }
    return Timer(answer.Delay, Clock::Real).To(std::move(reply));
}

Stream<HttpReply> Route(const HttpRequest& request)
{
    for (const auto& [address, server] : std::views::reverse(Own<Hosts>().local)) {  // of two that fit the longer first
        const auto path = request.Address.starts_with(address) ? request.Address.substr(address.size()) : "";
        // The rest must begin with a slash, so that names are not cut in the middle: a server at
        // "host" takes "host/x" as "/x", but not "hosting/x" and not "host" alone.
        if (!path.starts_with('/')) continue;
        const auto held = server;  // it may be taken away by what it does
        return Ask(*held, request, path);
    }
    if (!IsPrivate(request.Address)) return NextFrame().To(Fail("Only https may leave this device"));
    return Transfer(request);
}

bool HasNetwork()
{
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return true;  // then the request will tell
    bool found = false;
    for (const auto* one = all; one && !found; one = one->ifa_next) {
        // An interface can come without an address; the 0 then matches neither family.
        const auto family = one->ifa_addr ? one->ifa_addr->sa_family : 0;
        found = (family == AF_INET || family == AF_INET6) && (one->ifa_flags & IFF_RUNNING) &&
                !(one->ifa_flags & IFF_LOOPBACK);
    }
    freeifaddrs(all);
    return found;
}

}

Stream<HttpReply> Send(HttpRequest request)
{
    const auto timeout = request.Timeout;
    const auto exchange = Defer([request = std::move(request)] { return Route(request); });
    if (timeout <= 0) return exchange;
    return exchange.Timeout(timeout).Catch<TimeoutException>([] { return Return(Fail("Request timeout")); });
}

void Serve(const std::string& address, LocalServer server)
{
    auto& local = Own<Hosts>().local;
    if (server) {
        local[address] = std::make_shared<LocalServer>(std::move(server));
    } else {
        local.erase(address);
    }
}

bool IsReachable()
{
    const auto& hosts = Own<Hosts>();
    if (hosts.isReachable) return hosts.isReachable();
    return !hosts.local.empty() || HasNetwork();
}

void SetReachable(std::function<bool()> test) { Own<Hosts>().isReachable = std::move(test); }

}
