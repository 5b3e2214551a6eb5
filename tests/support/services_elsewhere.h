#pragma once

#include <string>
#include <thread>

#include "service/web/serve.h"

// The services in a thread of their own, as another process would run them. Make it before the stage, so that the
// game's connections end first.
struct ServicesElsewhere {
    explicit ServicesElsewhere(const engine::net::TlsFiles& tls = {})
        : server({.Tls = tls}), thread([this] { server.Run(); })
    {
    }
    ~ServicesElsewhere()
    {
        server.Stop();
        thread.join();
    }
    std::string Address() const { return "127.0.0.1:" + std::to_string(server.Port()); }

    service::WebServer server;
    std::thread thread;
};
