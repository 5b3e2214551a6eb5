#include "engine/net/tcp.h"

#include <arpa/inet.h>
#include <netdb.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstring>
#include <thread>

#include "engine/core/exception.h"
#include "engine/core/log.h"
#include "engine/net/binary.h"

namespace engine::net {

namespace {

// On the way each message has its length before it, as an int32.
constexpr std::size_t headLength = 4;
// An end that lets this much pile up no longer reads.
constexpr std::size_t longestBacklog = 4 * 1024 * 1024;
// One poll takes no more, so that a flood from one link leaves the others their turn.
constexpr std::size_t mostReadAtOnce = 512 * 1024;

bool IsThisDevice(const in_addr& address) { return ntohl(address.s_addr) >> 24 == 127; }

int NewSocket()
{
    const int socket = ::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (socket < 0) throw IOException(std::string("no socket: ") + std::strerror(errno));
    return socket;
}

void SendAtOnce(int socket)
{
    const int on = 1;
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
}

// The system's name look-up blocks, sometimes for seconds, so it has a thread of its own.
struct Lookup {
    std::atomic<bool> isDone = false;
    bool isFound = false;
    in_addr address{};

    static std::shared_ptr<Lookup> Start(const std::string& host)
    {
        auto lookup = std::make_shared<Lookup>();
        if (inet_pton(AF_INET, host.c_str(), &lookup->address) == 1) {
            lookup->isFound = lookup->isDone = true;
            return lookup;
        }
        std::thread([lookup, host] {
            addrinfo wanted{};
            wanted.ai_family = AF_INET;
            wanted.ai_socktype = SOCK_STREAM;
            addrinfo* found = nullptr;
            if (getaddrinfo(host.c_str(), nullptr, &wanted, &found) == 0 && found) {
                lookup->address = reinterpret_cast<const sockaddr_in*>(found->ai_addr)->sin_addr;
                lookup->isFound = true;
                freeaddrinfo(found);
            }
            lookup->isDone = true;
        }).detach();
        return lookup;
    }
};

class TcpLink : public Link {
public:
    // The member's end: looks the host up and connects while it is polled.
    TcpLink(const std::string& host, std::uint16_t port, const TcpSettings& settings)
        : _host(host), _port(port), _settings(settings), _lookup(Lookup::Start(host))
    {
        Advance();
    }

    // The hub's end: `socket` is connected.
    TcpLink(int socket, std::unique_ptr<Tls> tls) : _socket(socket), _tls(std::move(tls)) { SendAtOnce(socket); }

    ~TcpLink() override
    {
        if (_socket >= 0) close(_socket);
    }

    void Send(ByteView message) override
    {
        if (_isBroken) return;
        Writer head;
        head.Count(message.size());
        _unsent.insert(_unsent.end(), head.Written().begin(), head.Written().end());
        _unsent.insert(_unsent.end(), message.begin(), message.end());
        Advance();
    }

    std::optional<Bytes> Receive() override
    {
        if (auto message = NextMessage()) return message;
        Advance();
        return NextMessage();
    }

    bool IsClosed() const override { return _isBroken && !HasMessage(); }

private:
    void Advance()
    {
        if (_isBroken || (_socket < 0 && !Connect())) return;
        Push();
        Pull();
    }

    bool Connect()
    {
        if (!_lookup->isDone) return false;
        if (!_lookup->isFound) {
            Break("unknown host");
            return false;
        }
        sockaddr_in to{};
        to.sin_family = AF_INET;
        to.sin_port = htons(_port);
        to.sin_addr = _lookup->address;
        try {
            if (_settings.IsAlwaysSealed || !IsThisDevice(to.sin_addr)) {
                _tls = std::make_unique<Tls>(TlsContext::ForClient(_settings.Tls), _host);
            }
        } catch (const IOException& error) {
            Break(error.what());
            return false;
        }
        _socket = NewSocket();
        SendAtOnce(_socket);
        if (connect(_socket, reinterpret_cast<const sockaddr*>(&to), sizeof to) != 0 && errno != EINPROGRESS) {
            Break(std::strerror(errno));
            return false;
        }
        return true;
    }

    void Push()
    {
        if (_tls) {
            if (!_unsent.empty()) _tls->Seal(std::exchange(_unsent, {}));
            const auto sealed = _tls->TakeSealed();
            _outgoing.insert(_outgoing.end(), sealed.begin(), sealed.end());
        } else if (_outgoing.empty()) {
            _outgoing.swap(_unsent);
        } else {
            _outgoing.insert(_outgoing.end(), _unsent.begin(), _unsent.end());
            _unsent.clear();
        }
        while (_sent < _outgoing.size()) {
            const auto count = send(_socket, _outgoing.data() + _sent, _outgoing.size() - _sent, MSG_NOSIGNAL);
            if (count < 0) {
                // ENOTCONN: the connection is still being made.
                if (errno != EAGAIN && errno != ENOTCONN && errno != EINTR) return Break(std::strerror(errno));
                if (_outgoing.size() - _sent > longestBacklog) Break("the other end does not read");
                return;
            }
            _sent += static_cast<std::size_t>(count);
        }
        _outgoing.clear();
        _sent = 0;
    }

    void Pull()
    {
        std::uint8_t part[16 * 1024];
        for (std::size_t taken = 0; taken < mostReadAtOnce && !_isBroken;) {
            const auto count = recv(_socket, part, sizeof part, 0);
            if (count < 0) {
                if (errno != EAGAIN && errno != ENOTCONN && errno != EINTR) Break(std::strerror(errno));
                return;
            }
            if (count == 0) return Break("");
            taken += static_cast<std::size_t>(count);
            Arrived({part, static_cast<std::size_t>(count)});
        }
    }

    void Arrived(ByteView part)
    {
        if (!_tls) {
            _incoming.insert(_incoming.end(), part.begin(), part.end());
            return;
        }
        _tls->Feed(part);
        const auto plain = _tls->TakePlain();
        _incoming.insert(_incoming.end(), plain.begin(), plain.end());
        Push();  // an answer of the handshake
        if (_tls->HasFailed()) Break("");
    }

    void Break(const char* reason)
    {
        if (*reason) LogWarning("connection lost: " + std::string(reason));
        _isBroken = true;
    }

    std::size_t NextLength() const { return static_cast<std::uint32_t>(Reader(Rest()).Int32()); }
    ByteView Rest() const { return ByteView(_incoming).subspan(_received); }

    bool HasMessage() const { return Rest().size() >= headLength && Rest().size() - headLength >= NextLength(); }

    std::optional<Bytes> NextMessage()
    {
        if (Rest().size() >= headLength && NextLength() > longestMessage) {
            // There is no telling where the next message begins.
            Break("a message longer than any");
            _incoming.clear();
            _received = 0;
        }
        if (!HasMessage()) {
            _incoming.erase(_incoming.begin(), _incoming.begin() + static_cast<std::ptrdiff_t>(_received));
            _received = 0;
            return {};
        }
        const auto message = Rest().subspan(headLength, NextLength());
        _received += headLength + message.size();
        return Bytes(message.begin(), message.end());
    }

    std::string _host;
    std::uint16_t _port = 0;
    TcpSettings _settings;
    std::shared_ptr<Lookup> _lookup;

    int _socket = -1;
    std::unique_ptr<Tls> _tls;
    bool _isBroken = false;

    Bytes _unsent;    // plain
    Bytes _outgoing;  // as they go out,
    std::size_t _sent = 0;
    Bytes _incoming;  // plain
    std::size_t _received = 0;
};

}

std::unique_ptr<Link> ConnectTcp(const std::string& host, std::uint16_t port, const TcpSettings& settings)
{
    return std::make_unique<TcpLink>(host, port, settings);
}

TcpListener::TcpListener(std::uint16_t port, const TcpSettings& settings) : _isAlwaysSealed(settings.IsAlwaysSealed)
{
    if (!settings.Tls.Certificate.empty()) _tls = TlsContext::ForServer(settings.Tls);
    _socket = NewSocket();
    const int on = 1;
    setsockopt(_socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in at{};
    at.sin_family = AF_INET;
    at.sin_port = htons(port);
    at.sin_addr.s_addr = htonl(_tls ? INADDR_ANY : INADDR_LOOPBACK);
    if (bind(_socket, reinterpret_cast<const sockaddr*>(&at), sizeof at) != 0 || listen(_socket, 64) != 0) {
        const std::string reason = std::strerror(errno);
        close(_socket);
        throw IOException("can't listen on port " + std::to_string(port) + ": " + reason);
    }
}

TcpListener::~TcpListener() { close(_socket); }

std::unique_ptr<Link> TcpListener::Accept()
{
    sockaddr_in from{};
    socklen_t length = sizeof from;
    const int socket = accept4(_socket, reinterpret_cast<sockaddr*>(&from), &length, SOCK_NONBLOCK | SOCK_CLOEXEC);
    if (socket < 0) return nullptr;
    const bool isSealed = _isAlwaysSealed || !IsThisDevice(from.sin_addr);
    return std::make_unique<TcpLink>(socket, isSealed ? std::make_unique<Tls>(_tls) : nullptr);
}

std::uint16_t TcpListener::Port() const
{
    sockaddr_in at{};
    socklen_t length = sizeof at;
    getsockname(_socket, reinterpret_cast<sockaddr*>(&at), &length);
    return ntohs(at.sin_port);
}

}
