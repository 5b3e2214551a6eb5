#pragma once

#include <memory>
#include <string>

#include "engine/core/bytes.h"
#include "engine/net/tls.h"

namespace engine::net {

// Bytes to and from another process, over a socket that never blocks: whoever holds it pushes and pulls when it suits.
class TcpStream {
public:
    explicit TcpStream(int socket, std::unique_ptr<Tls> tls = nullptr);  // now its own; it may still be connecting
    ~TcpStream();
    TcpStream(const TcpStream&) = delete;

    void Send(ByteView plain);  // as much as goes at once; the rest is left for Push
    void Push();
    void Pull();  // takes in what has come, but not endlessly

    // From now on somebody tells when something has come; until then the system isn't asked.
    void WaitForNews() { _isWoken = true; }
    void HearNews() { _hasNews = true; }

    Bytes Incoming;  // plain; who has read something takes it away

    int Socket() const { return _socket; }
    bool HasUnsent() const { return !_outgoing.empty(); }
    bool IsBroken() const { return _isBroken; }
    const std::string& Failure() const { return _failure; }  // empty if the other end has just closed it

private:
    void Arrived(ByteView part);
    void Break(std::string failure);

    const int _socket;
    const std::unique_ptr<Tls> _tls;
    Bytes _outgoing;  // as they go out
    std::size_t _sent = 0;
    bool _isBroken = false;
    bool _isWoken = false;
    bool _hasNews = true;
    std::string _failure;
};

}
