#pragma once

#include <chrono>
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

    // The next new connection, if any, and the address that it comes from; below the same for who speaks otherwise.
    std::unique_ptr<Link> Accept(std::string* from = nullptr);
    std::unique_ptr<TcpStream> AcceptStream(std::string* from = nullptr);
    std::uint16_t Port() const;

    // Looks which connections have something to say, so that the silent ones cost nothing, however many there are. If
    // none has, nor a new one comes, it waits for that as long as it may. Those that are accepted after the first call
    // are only read when a later one has found something.
    void Listen(std::chrono::milliseconds patience = {});
    void Close();  // nobody comes any more; who is in stays

private:
    void Watch(int socket, TcpStream* stream);

    int _socket = -1;
    int _watch = -1;
    bool _isListening = false;
    bool _isAlwaysSealed;
    std::shared_ptr<TlsContext> _tls;
};

}
