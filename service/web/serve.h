#pragma once

#include <cstdint>
#include <memory>

#include "engine/net/tls.h"
#include "service/services.h"

namespace service {

struct ServeSettings {
    service::Settings Services;
    std::uint16_t Port = 0;     // the rooms listen on the next one; 0: any free ones
    engine::net::TlsFiles Tls;  // without certificate and key only this device can connect, in the clear
    std::size_t Places = 0;     // for connections of calls, and as many for rooms; 0: as many as the machine allows
};

// The services by themselves, for games of other processes and machines. One thread answers all of them, in the order
// in which their requests come.
class WebServer {
public:
    explicit WebServer(const ServeSettings& settings);  // an IOException if something of it can't be used
    ~WebServer();

    void Run();  // until Stop, which any thread may call
    void Stop();
    void Leave();  // answers nobody any more, and stops when the last room is empty: another process goes on here

    std::uint16_t Port() const;
    std::uint16_t RoomPort() const;

private:
    struct Parts;
    std::unique_ptr<Parts> _parts;
};

// What its owner can mend: an exception tells him.
void Check(const ServeSettings& settings);

// Answers until the process is asked to end.
void Serve(const ServeSettings& settings);

}
