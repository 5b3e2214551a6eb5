#include "engine/net/tcp_stream.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

namespace engine::net {

namespace {

// An end that lets this much pile up no longer reads.
constexpr std::size_t longestBacklog = 4 * 1024 * 1024;
// One pull takes no more, so that a flood from one end leaves the others their turn.
constexpr std::size_t mostReadAtOnce = 512 * 1024;

// ENOTCONN: the connection is still being made.
bool MayGoOn(int error) { return error == EAGAIN || error == ENOTCONN || error == EINTR; }

}

TcpStream::TcpStream(int socket, std::unique_ptr<Tls> tls) : _socket(socket), _tls(std::move(tls))
{
    const int on = 1;
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
}

TcpStream::~TcpStream() { close(_socket); }

void TcpStream::Send(ByteView plain)
{
    if (_tls) {
        _tls->Seal(plain);
    } else {
        _outgoing.insert(_outgoing.end(), plain.begin(), plain.end());
    }
    Push();
}

void TcpStream::Push()
{
    if (_isBroken) return;
    if (_tls) {
        const auto sealed = _tls->TakeSealed();
        _outgoing.insert(_outgoing.end(), sealed.begin(), sealed.end());
    }
    while (_sent < _outgoing.size()) {
        const auto count = send(_socket, _outgoing.data() + _sent, _outgoing.size() - _sent, MSG_NOSIGNAL);
        if (count < 0) {
            if (!MayGoOn(errno)) return Break(std::strerror(errno));
            if (_outgoing.size() - _sent > longestBacklog) return Break("the other end does not read");
            break;
        }
        _sent += static_cast<std::size_t>(count);
    }
    // To a slow reader there is always something left, so what has gone can't wait for the end. Half at a time moves
    // each byte once at most.
    if (_sent * 2 < _outgoing.size()) return;
    _outgoing.erase(_outgoing.begin(), _outgoing.begin() + static_cast<std::ptrdiff_t>(_sent));
    _sent = 0;
}

void TcpStream::Pull()
{
    if (!_hasNews) return;
    std::uint8_t part[16 * 1024];
    for (std::size_t taken = 0; taken < mostReadAtOnce && !_isBroken;) {
        const auto count = recv(_socket, part, sizeof part, 0);
        if (count < 0) {
            if (!MayGoOn(errno)) Break(std::strerror(errno));
            _hasNews = !_isWoken;
            return;
        }
        if (count == 0) return Break("");
        taken += static_cast<std::size_t>(count);
        Arrived({part, static_cast<std::size_t>(count)});
    }
}

void TcpStream::Arrived(ByteView part)
{
    if (!_tls) {
        Incoming.insert(Incoming.end(), part.begin(), part.end());
        return;
    }
    _tls->Feed(part);
    const auto plain = _tls->TakePlain();
    Incoming.insert(Incoming.end(), plain.begin(), plain.end());
    Push();  // an answer of the handshake
    if (_tls->HasFailed()) Break("");
}

void TcpStream::Break(std::string failure)
{
    _isBroken = true;
    _failure = std::move(failure);
}

}
