#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/rx/stream.h"

// Requests to servers. They are counted on the real clock, go on while the game is paused, and never block a frame.
namespace engine::net {

struct HttpRequest {
    std::string Method = "GET";
    std::string Address;
    std::vector<std::pair<std::string, std::string>> Headers;
    std::string Body;
    double Timeout = 0;     // in seconds; 0 waits for as long as it takes
    std::string Authority;  // a file with certificates that are trusted beside those of the system
    std::string PublicKey;  // hexadecimal: the server's certificate must have this key, and nobody else vouches for it
};

enum class HttpOutcome {
    Success,
    ConnectionError,     // no answer
    ProtocolError,       // a status from 400 on
    DataProcessingError  // an answer that can't be taken in
};

struct HttpReply {
    HttpOutcome Outcome = HttpOutcome::Success;
    int Status = 0;     // 0 without an answer
    std::string Error;  // what went wrong, for the log; "Request timeout" if it took too long
    std::string Body;   // of a refusal too
};

// Exactly one reply, with a later frame, whatever comes of it. Each subscription sends anew; ending it early abandons
// the exchange. Plain http reaches this device alone: elsewhere anybody on the way could read along.
Stream<HttpReply> Send(HttpRequest request);

// A server within this process. It answers at once and says when its reply arrives.
struct LocalReply {
    int Status = 200;  // 0: there is nobody
    std::string Body;
    double Delay = 0;  // in seconds
};
using LocalServer = std::function<LocalReply(const HttpRequest& request, const std::string& path)>;

// All requests below the address go there from now on; an empty one takes it away again.
void Serve(const std::string& address, LocalServer server);

// Whether requests can reach anybody: the device is in some network, or a server of this process answers them.
bool IsReachable();
void SetReachable(std::function<bool()> test);  // for tests and for devices that know better; none brings ours back

}
