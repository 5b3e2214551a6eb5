/*
 * Serves calls over HTTP and the rooms from one loop until it is stopped. A round answers calls
 * for a while, prints the minute's line if there is one, and then gives the rooms the time that
 * has passed. Stop and Leave only set flags, which the loop reads at the start of a round, so a
 * signal can end it. Serve does this for a whole process: it checks the settings, builds the
 * server and catches the signals while it runs.
 */
#include "service/web/serve.h"

#include <atomic>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <optional>
#include <thread>

#include "engine/core/date_time.h"
#include "engine/core/exception.h"
#include "engine/core/log.h"
#include "service/game/room_names.h"
#include "service/rooms/room_service.h"
#include "service/store/storage.h"
#include "service/web/http_listener.h"
#include "service/web/minutes.h"

namespace service {

namespace {

using Clock = std::chrono::steady_clock;

// A busy round has about 5 ms for calls and 4 ms for rooms, so neither waits long for the other.
constexpr std::chrono::milliseconds beat{5};  // of the rooms
constexpr std::chrono::milliseconds turn{4};  // for all rooms together, before others are answered

}

// The members are built from top to bottom: rooms and listener need places, and the callbacks
// given to rooms use services, which therefore stands before it and is destroyed after it.
struct WebServer::Parts {
    explicit Parts(const ServeSettings& settings)
        : places(settings.Places ? settings.Places : FindPlaces()),
          services(settings.Services),
          rooms([this](const std::string& ticket) { return services.PlayerOf(ticket); }, places,
                CoverNames([this](const std::string& name) { return services.MayBeRead(name); })),
          listener(std::in_place, settings.Port, settings.Tls, places)
    {
        // Port 0 stays 0 here rather than becoming 1, so the rooms too get any free port.
        rooms.Listen(settings.Port ? settings.Port + 1 : 0, {.Tls = settings.Tls});
    }

    std::size_t places;  // for calls, and as many for rooms
    Reply Answer(const Request& request)
    {
        const auto from = Clock::now();
        auto reply = services.Answer(request);
        // A 503 counts as an error, a 400 doesn't.
        minutes.Count(Clock::now() - from, reply.Status >= 500);
        return reply;
    }

    Services services;
    RoomService rooms;
    Minutes minutes;
    std::optional<HttpListener> listener;  // none any more when it leaves
    std::atomic<bool> isLeaving = false;
    std::atomic<bool> isStopped = false;
};

WebServer::WebServer(const ServeSettings& settings) : _parts(std::make_unique<Parts>(settings)) {}
WebServer::~WebServer() = default;

void WebServer::Run()
{
    const HttpListener::Answers answers{[this](const Request& request) { return _parts->services.WhoAsks(request); },
                                        [this](const Request& request) { return _parts->Answer(request); }};
    for (auto last = Clock::now(); !_parts->isStopped;) {
        if (_parts->isLeaving) {
            // Without the listener nothing paces the loop, hence the sleep below. Closing is
            // repeated each round until the rooms are empty; a Stop meanwhile ends the loop
            // sooner.
            _parts->listener.reset();
            _parts->rooms.CloseDoor();
            if (!_parts->rooms.IsInUse()) return;
            std::this_thread::sleep_for(beat);
        } else {
            _parts->listener->Work(beat, answers);
        }
        const auto now = Clock::now();
        const auto& hub = _parts->rooms.Hub();
        if (const auto line = _parts->minutes.Tell(now, hub.MemberCount(), hub.RoomCount()); !line.empty()) {
            std::printf("%s  %s\n", engine::DateTime::Now().ToString("yyyy-MM-dd HH:mm").c_str(), line.c_str());
            std::fflush(stdout);
        }
        // The whole round counts, waiting and answering included: after 7 ms the rooms are told
        // 0.007 s, so their time keeps up with the clock.
        _parts->rooms.Tick(std::chrono::duration<double>(now - std::exchange(last, now)).count(), turn);
    }
}

void WebServer::Stop() { _parts->isStopped = true; }
void WebServer::Leave() { _parts->isLeaving = true; }

std::uint16_t WebServer::Port() const { return _parts->listener->Port(); }
std::uint16_t WebServer::RoomPort() const { return _parts->rooms.Port(); }

void Check(const ServeSettings& settings)
{
    // 65534 + 1 is 65535, the highest port that 16 bits can hold.
    constexpr int highest = 65534;
    const auto& [certificate, key, authority] = settings.Tls;
    if (settings.Port > highest) {
        throw engine::ArgumentException("The rooms listen on the port after this one: choose one up to 65534.");
    }
    if (certificate.empty() != key.empty()) {
        throw engine::ArgumentException("A certificate and its key belong together: name both, or neither.");
    }
    for (const auto& file : {certificate, key}) {
        if (!file.empty() && !std::filesystem::is_regular_file(file)) {
            throw engine::IOException("There is no file \"" + file + "\".");
        }
    }
}

void Serve(const ServeSettings& settings)
{
    Check(settings);
    // A signal handler is a plain function and can't capture the server, so it finds it through
    // this pointer, which is set before the handlers are and emptied after the former ones are
    // back.
    static std::atomic<WebServer*> running = nullptr;
    WebServer server(settings);
    running = &server;
    const auto stop = [](int) {
        if (auto* it = running.load()) it->Stop();
    };
    const auto formerInterrupt = std::signal(SIGINT, stop);
    void (*const leave)(int) = [](int) {
        if (auto* it = running.load()) it->Leave();
    };
    // Only players in a database can go on elsewhere meanwhile; a folder is free when this has ended.
    const auto formerTerminate = std::signal(SIGTERM, IsShared(settings.Services.Folder) ? leave : stop);
    if (settings.Services.Folder.empty())
        engine::LogWarning("Nobody named a folder: all players end with this process.");
    std::printf("Answering on port %d, rooms on %d. Ctrl+C ends it.\n", server.Port(), server.RoomPort());
    if (settings.Tls.Certificate.empty()) {
        std::puts("Only this device can connect. For others it needs a certificate; the README tells how to make one.");
    }
    std::fflush(stdout);
    server.Run();
    std::signal(SIGINT, formerInterrupt);
    std::signal(SIGTERM, formerTerminate);
    running = nullptr;
}

}
