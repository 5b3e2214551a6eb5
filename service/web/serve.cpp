#include "service/web/serve.h"

#include <httplib.h>

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <csignal>
#include <cstdio>
#include <deque>
#include <future>
#include <mutex>
#include <thread>

#include "engine/core/exception.h"
#include "engine/core/log.h"
#include "service/game/game_server.h"
#include "service/rooms/room_service.h"

namespace service {

namespace {

using Clock = std::chrono::steady_clock;

constexpr std::size_t longestBody = 1024 * 1024;
constexpr std::size_t connections = 64;       // at once; the next ones wait
constexpr std::chrono::milliseconds beat{5};  // of the rooms

// Where requests wait for the one thread that answers them.
class Line {
public:
    Reply Ask(Request request)
    {
        std::promise<Reply> promise;
        auto reply = promise.get_future();
        {
            const std::lock_guard lock(_mutex);
            if (_isClosed) return {.Status = 503};
            _waiting.push_back({std::move(request), std::move(promise)});
        }
        _wake.notify_one();
        return reply.get();
    }

    // Answers everybody who waits; if nobody does, the first to come within the time.
    template<class Answer> void Serve(Answer answer, std::chrono::milliseconds patience)
    {
        std::unique_lock lock(_mutex);
        _wake.wait_for(lock, patience, [this] { return !_waiting.empty(); });
        auto waiting = std::exchange(_waiting, {});
        lock.unlock();
        for (auto& one : waiting) one.reply.set_value(answer(one.request));
    }

    void Close()
    {
        const std::lock_guard lock(_mutex);
        _isClosed = true;
        for (auto& one : _waiting) one.reply.set_value({.Status = 503});
        _waiting.clear();
    }

private:
    struct Waiting {
        Request request;
        std::promise<Reply> reply;
    };
    std::mutex _mutex;
    std::condition_variable _wake;
    std::deque<Waiting> _waiting;
    bool _isClosed = false;
};

std::unique_ptr<httplib::Server> MakeListener(const engine::net::TlsFiles& tls)
{
    if (tls.Certificate.empty()) return std::make_unique<httplib::Server>();
    auto listener = std::make_unique<httplib::SSLServer>(tls.Certificate.c_str(), tls.Key.c_str());
    if (!listener->is_valid()) throw engine::IOException("Certificate or key can't be used: " + tls.Certificate);
    return listener;
}

}

struct WebServer::Parts {
    explicit Parts(const ServeSettings& settings)
        : services(settings.Services),
          rooms([this](const std::string& ticket) { return services.PlayerOf(ticket); }),
          listener(MakeListener(settings.Tls))
    {
        listener->new_task_queue = [] { return new httplib::ThreadPool(connections); };
        listener->set_payload_max_length(longestBody);
        listener->set_keep_alive_max_count(1000);
        listener->set_tcp_nodelay(true);
        listener->set_socket_options([](int socket) {  // the library's own would share the port with another server
            const int yes = 1;
            setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        });
        // Its size must stand at the beginning: what is packed or comes in pieces may grow to any.
        listener->set_pre_routing_handler([](const httplib::Request& request, httplib::Response& response) {
            using Next = httplib::Server::HandlerResponse;
            if (!request.has_header("Content-Encoding") && !request.has_header("Transfer-Encoding")) {
                return Next::Unhandled;
            }
            response.status = 411;
            return Next::Handled;
        });
        listener->Post(".*", [this](const httplib::Request& request, httplib::Response& response) {
            auto reply = line.Ask({request.method,
                                   request.path,
                                   {request.headers.begin(), request.headers.end()},
                                   request.body,
                                   request.remote_addr});
            response.status = reply.Status == 0 ? 503 : reply.Status;
            response.set_content(std::move(reply.Body), "application/json");
        });
        // Without a text that it understands the game would ask again.
        listener->set_error_handler([](const httplib::Request&, httplib::Response& response) {
            if (response.status >= 500 || !response.body.empty()) return;
            response.status = 400;
            response.set_content(GameServer::Refuse(Refusal::NotUnderstood).Body, "application/json");
        });

        const char* host = settings.Tls.Certificate.empty() ? "127.0.0.1" : "0.0.0.0";
        port = settings.Port ? settings.Port : listener->bind_to_any_port(host);
        if (port < 0 || (settings.Port && !listener->bind_to_port(host, port))) {
            throw engine::IOException("Port " + std::to_string(settings.Port) + " is taken.");
        }
        rooms.Listen(settings.Port ? static_cast<std::uint16_t>(port + 1) : 0, {.Tls = settings.Tls});
        listening = std::thread([this] {
            listener->listen_after_bind();
            isOver = true;
        });
    }

    ~Parts()
    {
        line.Close();
        while (!listener->is_running() && !isOver) std::this_thread::sleep_for(beat);  // it can't be stopped earlier
        listener->stop();
        listening.join();
    }

    Services services;
    RoomService rooms;
    Line line;
    std::unique_ptr<httplib::Server> listener;
    int port = 0;
    std::atomic<bool> isOver = false;
    std::atomic<bool> isStopped = false;
    std::thread listening;
};

WebServer::WebServer(const ServeSettings& settings) : _parts(std::make_unique<Parts>(settings)) {}
WebServer::~WebServer() = default;

void WebServer::Run()
{
    for (auto last = Clock::now(); !_parts->isStopped;) {
        _parts->line.Serve([this](const Request& request) { return _parts->services.Answer(request); }, beat);
        const auto now = Clock::now();
        _parts->rooms.Tick(std::chrono::duration<double>(now - std::exchange(last, now)).count());
    }
}

void WebServer::Stop() { _parts->isStopped = true; }

std::uint16_t WebServer::Port() const { return static_cast<std::uint16_t>(_parts->port); }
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
    const auto formerTerminate = std::signal(SIGTERM, stop);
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
