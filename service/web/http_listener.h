#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <vector>

#include "engine/net/tcp.h"
#include "service/services.h"

namespace service {

// Takes in requests over HTTP and sends back what is answered. Of HTTP it knows what games speak: POST, with a body
// whose length stands in the head. Anything else is handed on as an empty request, whose refusal ends the connection.
//
// It has no threads and never waits for anybody. A connection costs its socket and what it has sent so far, so slow
// and silent ones keep nobody from his answer; and one that takes too long with anything is cut off.
class HttpListener {
public:
    // With a certificate all connections are sealed; without, only this device can connect. Port 0 takes any free one.
    // An IOException if port or certificate can't be used.
    HttpListener(std::uint16_t port, const engine::net::TlsFiles& tls);
    ~HttpListener();

    // Answers what has come. If nothing has, it waits for that as long as it may.
    void Work(std::chrono::milliseconds patience, const std::function<Reply(const Request&)>& answer);

    std::uint16_t Port() const { return _listener.Port(); }

private:
    class Caller;

    void Wait(std::chrono::milliseconds patience) const;
    void Accept();

    engine::net::TcpListener _listener;
    std::vector<std::unique_ptr<Caller>> _callers;
    bool _isBehind = false;  // somebody has sent more than was answered
};

}
