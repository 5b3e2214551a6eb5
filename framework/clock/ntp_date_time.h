#pragma once

#include <cstdint>
#include <string>

#include "engine/core/bytes.h"
#include "framework/clock/chrono.h"

namespace Brindle {

// Asks a time server over the network. An answer that takes longer than five seconds doesn't come.
class NTPDateTime : public IAsyncDateTime {
public:
    explicit NTPDateTime(std::string serverURL = DefaultServer(), std::uint16_t port = 123)
        : _server(std::move(serverURL)), _port(port)
    {
    }
    static std::string DefaultServer();  // of "Configurations/ClockSettings"; may be none

    Stream<DateTime> UtcNow() override;

    static std::int64_t Parse(ByteView data);          // seconds; a reply without them throws a FormatException
    static DateTime ToDateTime(std::int64_t elapsed);  // since 1900

private:
    std::string _server;
    std::uint16_t _port;
};

}
