#include "framework/clock/ntp_date_time.h"

#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <thread>

#include "engine/app/content.h"
#include "engine/core/exception.h"
#include "engine/rx/time.h"

namespace Brindle {

struct ClockSettings {
    std::string TimeServer;
};
FIELDS(ClockSettings, TimeServer)

namespace {

constexpr std::size_t messageSize = 48;
constexpr int patience = 5000;  // milliseconds

// Looking up a name may take seconds, so each question has a thread, which shares nothing but this.
struct Question {
    std::atomic<bool> isOver = false;
    std::int64_t seconds = 0;
    std::exception_ptr error;
};

struct Socket {
    explicit Socket(const addrinfo& to) : handle(socket(to.ai_family, SOCK_DGRAM | SOCK_CLOEXEC, 0)) {}
    ~Socket() { close(handle); }
    Socket(const Socket&) = delete;
    int handle;
};

std::int64_t Ask(const std::string& server, std::uint16_t port)
{
    const addrinfo wanted{.ai_socktype = SOCK_DGRAM};
    addrinfo* found = nullptr;
    if (getaddrinfo(server.c_str(), std::to_string(port).c_str(), &wanted, &found) != 0) {
        throw IOException("The time server " + server + " isn't known.");
    }
    const std::unique_ptr<addrinfo, void (*)(addrinfo*)> addresses(found, freeaddrinfo);

    const Socket end(*found);
    std::array<std::uint8_t, messageSize> message{0x0B};                // version 1, a client
    if (connect(end.handle, found->ai_addr, found->ai_addrlen) != 0 ||  // from now on nobody else can answer
        send(end.handle, message.data(), message.size(), 0) != static_cast<ssize_t>(message.size())) {
        throw IOException("The time server " + server + " can't be reached.");
    }
    pollfd waiting{end.handle, POLLIN, 0};
    if (poll(&waiting, 1, patience) != 1) throw TimeoutException("The time server " + server + " doesn't answer.");
    const auto size = recv(end.handle, message.data(), message.size(), 0);
    return NTPDateTime::Parse({message.data(), size > 0 ? static_cast<std::size_t>(size) : 0});
}

}

std::string NTPDateTime::DefaultServer() { return Settings<ClockSettings>("Configurations/ClockSettings").TimeServer; }

Stream<DateTime> NTPDateTime::UtcNow()
{
    return Defer([server = _server, port = _port] {
        if (server.empty()) throw InvalidOperationException("No time server is set.");
        const auto question = std::make_shared<Question>();
        std::thread([question, server, port] {
            try {
                question->seconds = Ask(server, port);
            } catch (...) {
                question->error = std::current_exception();
            }
            question->isOver = true;
        }).detach();
        return Poll([question] { return question->isOver.load(); }).IsTrue().First().Map([question](bool) {
            if (question->error) std::rethrow_exception(question->error);
            return ToDateTime(question->seconds);
        });
    });
}

std::int64_t NTPDateTime::Parse(ByteView data)
{
    constexpr std::size_t sentAt = 40, size = 4;
    if (data.size() < sentAt + size) throw FormatException("the time server's reply is too short");
    std::int64_t seconds = 0;
    for (const auto byte : data.subspan(sentAt, size)) seconds = seconds << 8 | byte;
    return seconds;
}

DateTime NTPDateTime::ToDateTime(std::int64_t elapsed)
{
    return DateTime(1900, 1, 1, DateTimeKind::Utc).AddSeconds(static_cast<double>(elapsed));
}

}
