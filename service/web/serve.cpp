#include "service/web/serve.h"

#include <atomic>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <optional>
#include <thread>

#include "engine/core/log.h"
#include "service/rooms/room_service.h"
#include "service/store/storage.h"
#include "service/web/http_listener.h"

namespace service {

namespace {

using Clock = std::chrono::steady_clock;

constexpr std::chrono::milliseconds beat{5};  // of the rooms
constexpr std::chrono::milliseconds turn{4};  // for all rooms together, before others are answered

}

struct WebServer::Parts {
    explicit Parts(const ServeSettings& settings)
        : places(settings.Places ? settings.Places : FindPlaces()),
          services(settings.Services),
          rooms([this](const std::string& ticket) { return services.PlayerOf(ticket); }, places),
          listener(std::in_place, settings.Port, settings.Tls, places)
    {
        rooms.Listen(settings.Port ? settings.Port + 1 : 0, {.Tls = settings.Tls});
    }

    std::size_t places;  // for calls, and as many for rooms
    Services services;
    RoomService rooms;
    std::optional<HttpListener> listener;  // none any more when it leaves
    std::atomic<bool> isLeaving = false;
    std::atomic<bool> isStopped = false;
};

WebServer::WebServer(const ServeSettings& settings) : _parts(std::make_unique<Parts>(settings)) {}
WebServer::~WebServer() = default;

void WebServer::Run()
{
    const HttpListener::Answers answers{[this](const Request& request) { return _parts->services.WhoAsks(request); },
                                        [this](const Request& request) { return _parts->services.Answer(request); }};
    for (auto last = Clock::now(); !_parts->isStopped;) {
        if (_parts->isLeaving) {
            _parts->listener.reset();
            _parts->rooms.CloseDoor();
            if (!_parts->rooms.IsInUse()) return;
            std::this_thread::sleep_for(beat);
        } else {
            _parts->listener->Work(beat, answers);
        }
        const auto now = Clock::now();
        _parts->rooms.Tick(std::chrono::duration<double>(now - std::exchange(last, now)).count(), turn);
    }
}

void WebServer::Stop() { _parts->isStopped = true; }
void WebServer::Leave() { _parts->isLeaving = true; }

std::uint16_t WebServer::Port() const { return _parts->listener->Port(); }
std::uint16_t WebServer::RoomPort() const { return _parts->rooms.Port(); }

void Serve(const ServeSettings& settings)
{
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
    std::fflush(stdout);
    server.Run();
    std::signal(SIGINT, formerInterrupt);
    std::signal(SIGTERM, formerTerminate);
    running = nullptr;
}

}
