/*
 * Carries messages over non-blocking TCP sockets, each behind its length. A connecting link gets
 * from look-up to socket to stream step by step, as it is sent to or received from; an accepted
 * one starts with its stream. What is sent waits in the link until there is a stream to take it,
 * and what comes in is cut out of the stream's buffer. A failure ends a link for good. Once Listen
 * has been called, it must be called regularly, as streams accepted since then read only after it
 * has told them of news.
 */
#include "engine/net/tcp.h"

#include <arpa/inet.h>
#include <netdb.h>
#include <sys/epoll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstring>
#include <thread>

#include "engine/core/exception.h"
#include "engine/core/log.h"
#include "engine/net/binary.h"
#include "engine/net/tcp_stream.h"

namespace engine::net {

namespace {

// On the way each message has its length before it, as an int32.
constexpr std::size_t headLength = 4;

bool IsThisDevice(const in_addr& address) { return ntohl(address.s_addr) >> 24 == 127; }

int NewSocket()
{
    const int socket = ::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (socket < 0) throw IOException(std::string("no socket: ") + std::strerror(errno));
    return socket;
}

// The system's name look-up blocks, sometimes for seconds, so it has a thread of its own.
struct Lookup {
    std::atomic<bool> isDone = false;
    bool isFound = false;
    in_addr address{};

    // A numeric address is settled without a thread. Otherwise the thread holds the result and its
    // own copy of the name, so the link may go away while the look-up still runs.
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
            // Must come last: Connect reads the other fields only after it has seen this one set,
            // and the atomic store makes them visible to its thread.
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
        Push();
    }

    // The hub's end.
    explicit TcpLink(std::unique_ptr<TcpStream> stream) : _stream(std::move(stream)) {}

    void Send(ByteView message) override
    {
        if (_isBroken) return;
        Writer head;
        head.Count(message.size());
        _unsent.insert(_unsent.end(), head.Written().begin(), head.Written().end());
        _unsent.insert(_unsent.end(), message.begin(), message.end());
        Push();
    }

    std::optional<Bytes> Receive() override
    {
        // The socket is only read once the messages in memory are used up. The Push is needed even
        // with nothing to send, as it moves on the look-up, the connecting, the handshake and the
        // stream's leftovers.
        if (auto message = NextMessage()) return message;
        Push();
        Pull();
        return NextMessage();
    }

    bool IsClosed() const override { return _isBroken && !HasMessage(); }

private:
    void Push()
    {
        if (_isBroken || (!_stream && !Connect())) return;
        _stream->Send(std::exchange(_unsent, {}));
        if (_stream->IsBroken()) Break(_stream->Failure());
    }

    // Only for who has used up what came before: the rest waits in the socket, and at last at its sender.
    void Pull()
    {
        if (_isBroken || !_stream) return;
        _stream->Pull();
        if (_stream->IsBroken()) Break(_stream->Failure());
    }

    // True means that there is a stream, not that the connection stands: EINPROGRESS is the usual
    // answer, and the stream waits that out. False means that the look-up still runs or the link
    // has just broken.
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
        std::unique_ptr<Tls> tls;
        try {
            // The listener applies the same rule to the address it sees, and nothing on the way
            // tells which was chosen. So within one device both ends need the same IsAlwaysSealed.
            if (_settings.IsAlwaysSealed || !IsThisDevice(to.sin_addr)) {
                tls = std::make_unique<Tls>(TlsContext::ForClient(_settings.Tls), _host);
            }
        } catch (const IOException& error) {
            Break(error.what());
            return false;
        }
        _stream = std::make_unique<TcpStream>(NewSocket(), std::move(tls));
        if (connect(_stream->Socket(), reinterpret_cast<const sockaddr*>(&to), sizeof to) != 0 &&
            errno != EINPROGRESS) {
            Break(std::strerror(errno));
            return false;
        }
        return true;
    }

    // An empty reason gives no warning: the other end has closed, or TLS has logged its failure
    // already.
    void Break(const std::string& reason)
    {
        if (!reason.empty()) LogWarning("connection lost: " + reason);
        _isBroken = true;
    }

    // Only for when Rest holds a whole head. A negative length turns into a huge one, -1 into
    // 4294967295.
    std::size_t NextLength() const { return static_cast<std::uint32_t>(Reader(Rest()).Int32()); }
    ByteView Rest() const { return _stream ? ByteView(_stream->Incoming).subspan(_received) : ByteView(); }

    bool HasMessage() const { return Rest().size() >= headLength && Rest().size() - headLength >= NextLength(); }

    std::optional<Bytes> NextMessage()
    {
        if (Rest().size() >= headLength && NextLength() > longestMessage) {
            // There is no telling where the next message begins.
            Break("a message longer than any");
            // Counts everything as used, so that the next Receive doesn't meet the same head and
            // warn again.
            _received = _stream->Incoming.size();
        }
        if (!HasMessage()) {
            // Used bytes go only when no whole message is left, so that many small ones cost one
            // move. After two messages of 6 bytes and 3 bytes of a third, _received is 20: 20
            // bytes go, 3 stay.
            if (_received > 0)
                _stream->Incoming.erase(_stream->Incoming.begin(),
                                        _stream->Incoming.begin() + static_cast<std::ptrdiff_t>(_received));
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

    std::unique_ptr<TcpStream> _stream;  // none before the host was found
    bool _isBroken = false;
    Bytes _unsent;
    std::size_t _received = 0;  // of what the stream holds
};

}

std::unique_ptr<Link> ConnectTcp(const std::string& host, std::uint16_t port, const TcpSettings& settings)
{
    return std::make_unique<TcpLink>(host, port, settings);
}

TcpListener::TcpListener(std::uint16_t port, const TcpSettings& settings) : _isAlwaysSealed(settings.IsAlwaysSealed)
{
    // Comes before the socket: a constructor that throws runs no destructor, so a bad certificate
    // file leaves nothing open.
    if (_isAlwaysSealed || !settings.Tls.Certificate.empty()) _tls = TlsContext::ForServer(settings.Tls);
    _socket = NewSocket();
    const int on = 1;
    setsockopt(_socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in at{};
    at.sin_family = AF_INET;
    at.sin_port = htons(port);
    at.sin_addr.s_addr = htonl(_tls ? INADDR_ANY : INADDR_LOOPBACK);
    _watch = epoll_create1(EPOLL_CLOEXEC);
    if (_watch < 0 || bind(_socket, reinterpret_cast<const sockaddr*>(&at), sizeof at) != 0 ||
        listen(_socket, SOMAXCONN) != 0) {
        const std::string reason = std::strerror(errno);
        close(_socket);
        close(_watch);
        throw IOException("can't listen on port " + std::to_string(port) + ": " + reason);
    }
    Watch(_socket, nullptr);
}

TcpListener::~TcpListener()
{
    Close();
    close(_watch);
}

// The -1 keeps a second Close, such as the destructor's, from closing a number that the system has
// since given to something else.
void TcpListener::Close() { close(std::exchange(_socket, -1)); }

// Each change is told once; a stream that is closed is forgotten by itself.
void TcpListener::Watch(int socket, TcpStream* stream)
{
    epoll_event event{.events = EPOLLIN | EPOLLOUT | EPOLLRDHUP | EPOLLET, .data = {.ptr = stream}};
    // A stream that couldn't be added goes on asking the system itself. One that already has bytes
    // when it is added is reported at once.
    if (epoll_ctl(_watch, EPOLL_CTL_ADD, socket, &event) == 0 && stream) stream->WaitForNews();
}

void TcpListener::Listen(std::chrono::milliseconds patience)
{
    _isListening = true;
    epoll_event events[512];
    int count = 0;
    // Only the first round waits. A full array may mean that there is more: 700 changes come as
    // 512 and 188. A failed wait gives -1, which ends the loop too.
    do {
        count = epoll_wait(_watch, events, std::size(events), static_cast<int>(std::exchange(patience, {}).count()));
        for (int i = 0; i < count; ++i) {
            if (events[i].data.ptr) static_cast<TcpStream*>(events[i].data.ptr)->HearNews();
        }
    } while (count == std::size(events));
}

std::unique_ptr<Link> TcpListener::Accept(std::string* from)
{
    auto stream = AcceptStream(from);
    return stream ? std::make_unique<TcpLink>(std::move(stream)) : nullptr;
}

std::unique_ptr<TcpStream> TcpListener::AcceptStream(std::string* from)
{
    sockaddr_in address{};
    socklen_t length = sizeof address;
    const int socket = accept4(_socket, reinterpret_cast<sockaddr*>(&address), &length, SOCK_NONBLOCK | SOCK_CLOEXEC);
    if (socket < 0) return nullptr;
    if (from) *from = inet_ntoa(address.sin_addr);
    const bool isSealed = _isAlwaysSealed || !IsThisDevice(address.sin_addr);
    auto stream = std::make_unique<TcpStream>(socket, isSealed ? std::make_unique<Tls>(_tls) : nullptr);
    if (_isListening) Watch(socket, stream.get());
    return stream;
}

std::uint16_t TcpListener::Port() const
{
    sockaddr_in at{};
    socklen_t length = sizeof at;
    getsockname(_socket, reinterpret_cast<sockaddr*>(&at), &length);
    return ntohs(at.sin_port);
}

}
