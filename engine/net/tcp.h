#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/net/link.h"
#include "engine/net/tls.h"

// Links between processes, over sockets that never block: whoever polls a link moves its bytes. Between two processes
// of this device they are plain; everything else goes under TLS.
namespace engine::net {

class TcpStream;

struct TcpSettings {
    TlsFiles Tls;
    bool IsAlwaysSealed = false;  // also on this device
};

// Yields at once; a connection that comes to nothing shows as a closed link.
std::unique_ptr<Link> ConnectTcp(const std::string& host, std::uint16_t port, const TcpSettings& settings = {});

class TcpListener {
public:
    // Without a certificate only this device can connect. Port 0 takes any free one. An IOException if it is taken.
    explicit TcpListener(std::uint16_t port, const TcpSettings& settings = {});
    ~TcpListener();
    TcpListener(const TcpListener&) = delete;

    std::unique_ptr<Link> Accept();                                        // the next new connection, if any
    std::unique_ptr<TcpStream> AcceptStream(std::string* from = nullptr);  // the same for who speaks otherwise
    std::uint16_t Port() const;
    int Socket() const { return _socket; }

private:
    int _socket = -1;
    bool _isAlwaysSealed;
    std::shared_ptr<TlsContext> _tls;
};

}
