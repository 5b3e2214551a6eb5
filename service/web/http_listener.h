#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <vector>

#include "engine/net/tcp.h"
#include "service/places.h"
#include "service/services.h"
#include "service/web/turns.h"

namespace service {

// Takes in requests over HTTP and sends back what is answered. Of HTTP it knows what games speak: POST, with a body
// whose length stands in the head. Anything else is handed on as an empty request, whose refusal ends the connection.
//
// It has no threads and never waits for anybody. A connection costs its socket and what it has sent so far, so slow
// and silent ones keep nobody from his answer; and one that takes too long with anything is cut off. Who asks much at
// once waits for those who ask little.
class HttpListener {
public:
    // With a certificate all connections are sealed; without, only this device can connect. Port 0 takes any free one.
    // An IOException if port or certificate can't be used.
    HttpListener(std::uint16_t port, const engine::net::TlsFiles& tls, std::size_t places);
    ~HttpListener();

    struct Answers {
        std::function<std::string(const Request&)> WhoAsks;  // whose turn it takes
        std::function<Reply(const Request&)> Answer;
    };
    // Answers what has come, for about so long. If nothing has, it waits for that.
    void Work(std::chrono::milliseconds atMost, const Answers& answers);

    std::uint16_t Port() const { return _listener.Port(); }

private:
    class Caller;

    struct Question {
        std::weak_ptr<Caller> From;
        Request Asked;
    };

    void Accept();
    void MakePlace();

    engine::net::TcpListener _listener;
    std::size_t _places;
    Origins _origins;
    std::vector<std::shared_ptr<Caller>> _callers;
    Turns<Question> _questions;
    bool _isBehind = false;  // somebody has sent more than was read
};

}
