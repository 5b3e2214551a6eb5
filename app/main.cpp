#include <malloc.h>
#include <sys/stat.h>

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <thread>

#include "app/options.h"
#include "engine/app/engine.h"
#include "engine/app/links.h"
#include "engine/app/notifications.h"
#include "engine/audio/mixer.h"
#include "engine/core/date_time.h"
#include "engine/core/digest.h"
#include "engine/core/exception.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/process.h"
#include "engine/core/text.h"
#include "engine/input/window_events.h"
#include "engine/net/tcp.h"
#include "engine/object/template.h"
#include "engine/render/pace.h"
#include "engine/render/screen.h"
#include "engine/ui/display.h"
#include "engine/web/http.h"
#include "framework/app/application_settings.h"
#include "game/server/backend_api.h"
#include "game/server/server_settings.h"
#include "game/session/session_manager.h"
#include "service/embedded/in_process.h"
#include "service/rooms/room_service.h"
#include "service/web/serve.h"
#include "tools/journey/journey.h"

using namespace engine;

namespace {

// A journey starts on the same day each time, and its day goes by as fast as the machine plays it.
DateTime journeyStart{2024, 4, 1, 3, 0, 0, DateTimeKind::Utc};

DateTime JourneyClock() { return journeyStart.AddSeconds(Time().real); }

// The services that the game talks to, in its own process and with its own data folder.
class OwnServices {
public:
    OwnServices(const EngineSettings& game, bool skipTutorial)
        : _services(std::make_shared<service::Services>(
              service::Settings{.Folder = game.data, .Seed = game.seed, .IsTutorialSkipped = skipTutorial})),
          _rooms([services = _services](const std::string& ticket) { return services->PlayerOf(ticket); })
    {
        service::AnswerInProcess(Own<Orvane::ServerSettings>().Address, _services);
        Orvane::SessionManager::SetAccess(
            {[this] { return _rooms.Connect(); }, [] { return Orvane::BackendAPI::Current().SessionTicket; }});
        EveryFrame().Subscribe([this](Unit) { _rooms.Tick(Time().unscaledDelta); }).AddTo(_life);
    }

private:
    std::shared_ptr<service::Services> _services;
    service::RoomService _rooms;
    Life _life;
};

// The services on another machine. Who plays alone still has his room here: it lasts, whatever becomes of theirs.
class FarServices {
public:
    FarServices(const std::string& address, const std::string& certificate)
        : _alone([](const std::string&) { return Orvane::BackendAPI::Current().PlayerID; })
    {
        const auto parts = Split(address, ":");  // the scheme, the host behind two strokes, the port
        if (parts.size() != 3 || !parts[1].starts_with("//")) {
            throw ArgumentException("no address with a port: " + address);
        }
        const auto behind = parts[1].substr(2) + ":" + std::to_string(ParseNumber<std::uint16_t>(parts[2]) + 1);

        auto& settings = Own<Orvane::ServerSettings>();
        settings.Address = address;
        settings.Authority = certificate;
        if (address.starts_with("http://")) net::SetReachable([] { return true; });  // on this device, maybe offline
        Orvane::SessionManager::SetGuide([=, this](const std::string& name) -> net::RoomAccess {
            const auto& context = Orvane::BackendAPI::Current();
            const auto ticket = [&context] { return context.SessionTicket; };
            if (name.empty()) return {[this] { return _alone.Connect(); }, ticket, "here"};
            const auto& all = context.Rooms;
            const auto place = all.empty() ? behind : all[Sha256(BytesOf(name))[0] % all.size()];
            return {[=] { return Dial(place, certificate); }, ticket, place};
        });
        EveryFrame().Subscribe([this](Unit) { _alone.Tick(Time().unscaledDelta); }).AddTo(_life);
    }

private:
    static std::unique_ptr<net::Link> Dial(const std::string& place, const std::string& certificate)
    {
        const auto colon = place.rfind(':');
        return net::ConnectTcp(place.substr(0, colon), ParseNumber<std::uint16_t>(place.substr(colon + 1)),
                               {.Tls = {.Authority = certificate}});
    }

    service::RoomService _alone;
    Life _life;
};

class Window {
public:
    Window() : _screen(Screen::InWindow("Skyvault", 750, 1334)), _last(std::chrono::steady_clock::now())
    {
        const Vector2 pixels = _screen->Pixels();
        Display::Current().SetDevice(pixels, {0, 0, pixels.x, pixels.y});
        Engine::Current().focusChanged.Subscribe([this](bool isInFront) { _isInFront = isInFront; }).AddTo(_life);
        LetScreenSleep(Display::Current().MaySleep());
        Mixer::Instance().OpenDevice();
        Show();  // nothing yet: a first frame would have to be whole, however long it takes
    }
    ~Window() { Mixer::Instance().CloseDevice(); }

    void Frame()
    {
        const auto now = std::chrono::steady_clock::now();
        const std::chrono::duration<double> passed = now - std::exchange(_last, now);
        ReadWindowEvents(*_screen);
        Own<Notifications>().ShowDue(_isInFront);
        Engine::Current().Tick(std::min(passed.count(), 0.1));
        if (_screen->IsHidden()) return WaitFor(IsAwaited() ? 1.0 / 60 : 0.1);
        _screen->SetResolution(Display::Current().Resolution());
        Show();
    }

private:
    void Show()
    {
        Display::Current().DrawTo(_screen->Begin(Color::Black));
        WaitFor(UntilHandedOver(_screen->BeatsPerSecond(), Display::Current().FrameRate()));
        _screen->End();
    }

    void WaitFor(double seconds) const  // from the frame's beginning
    {
        std::this_thread::sleep_until(_last + std::chrono::duration<double>(seconds));
    }

    // Others run on while the window is out of sight, and wait until this device has loaded.
    static bool IsAwaited()
    {
        const auto sessions = Orvane::SessionManager::TryInstance();
        return sessions && sessions->Client().CurrentRoom() && sessions->Client().CurrentRoom()->Players.size() > 1;
    }

    std::unique_ptr<Screen> _screen;
    bool _isInFront = true;
    Life _life;
    std::chrono::steady_clock::time_point _last;
};

// Where progress is kept. What would lose it is told at the start, not when it is gone.
class Progress {
public:
    Progress(const std::string& folder, bool isServer)
    {
        if (folder.empty()) return;
        try {
            CreateFolder(folder);
            _lock.emplace(folder + "/lock");
            WriteFile(folder + "/room", std::string(1 << 20, ' '));
            RemoveFile(folder + "/room");
        } catch (const IOException& error) {
            throw IOException("Progress can't be kept. " + error.Message() +
                              "\nPlease mend that, or choose another folder with --data.");
        }
        if (!_lock->IsHeld() && isServer) {
            throw IOException("A server is already running with \"" + folder +
                              "\". End it first, or choose another folder with --data.");
        }
        if (!_lock->IsHeld()) {  // two would overwrite each other's
            throw IOException("The game is already running with \"" + folder +
                              "\".\nFor a second player, choose another folder with --data.");
        }
    }

private:
    std::optional<FileLock> _lock;
};

// Hears whether anything was logged as an error.
class ErrorWatch {
public:
    ErrorWatch() : _log(SetLogSink({}))
    {
        SetLogSink([this](LogLevel level, std::string_view text) {
            _errors += level >= LogLevel::Error;
            _log(level, text);
        });
    }
    ~ErrorWatch() { SetLogSink(_log); }
    ErrorWatch(const ErrorWatch&) = delete;

    int Errors() const { return _errors; }

private:
    LogSink _log;
    int _errors = 0;
};

bool Run(const Options& options)
{
    Engine engine(options.engine);
    Own<Links>().launch = options.link;
    std::optional<OwnServices> services;
    std::optional<FarServices> farServices;
    if (options.server.empty()) {
        services.emplace(options.engine, options.skipTutorial);
    } else {
        farServices.emplace(options.server, options.certificate);
    }
    Brindle::ApplicationSettings::Settings().Initialize();
    std::unique_ptr<Window> window;
    if (options.window || !options.journey) window = std::make_unique<Window>();
    if (LoadSceneFile(options.scene).Roots().empty()) {
        throw IOException("The game's files are damaged. Please install it again.");
    }
#ifdef DEVELOPER_TOOLS
    if (window) Instantiate("Templates/Developer/Debugger").KeepOverScenes();
#endif
    if (!options.journey) {
        while (!engine.HasQuit()) window->Frame();
        return true;
    }
    const auto frame = [&] {
        if (window) return window->Frame();
        constexpr double seconds = 1.0 / 60;
        // Time flies without a window, but another process needs its own to answer.
        if (!services) std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
        engine.Tick(seconds);
    };
    tools::Hand hand(frame, options.window);
    return tools::Journey(*options.journey, options.shots).Play(hand);
}

}

int main(int count, char** arguments)
{
#ifdef __GLIBC__
    // Pictures that are dropped go back to the system, instead of leaving holes between smaller things.
    mallopt(M_MMAP_THRESHOLD, 256 * 1024);
#endif
    umask(077);  // among what it keeps are keys to the player's account
    try {
        const Options options = ReadOptions(count, arguments);
        if (options.help) {
            std::fputs(Usage, stdout);
            return 0;
        }
        // The game was built two folders below its content.
        std::filesystem::current_path(ProgramFolder() + "/../..");
        if (options.serve) service::Check(*options.serve);
        const Progress progress(options.engine.data, options.serve.has_value());
        if (options.serve) {
            service::Serve(*options.serve);
            return 0;
        }
        if (options.now) journeyStart = options.now->ToUniversalTime();
        if (options.now || options.journey) SetUtcClock(JourneyClock);
        if (!options.journey) return Run(options) ? 0 : 1;
        const ErrorWatch watch;  // from the start to the end of the engine
        const bool passed = Run(options);
        if (watch.Errors() > 0) std::printf("failed: %d errors were logged\n", watch.Errors());
        return passed && watch.Errors() == 0 ? 0 : 1;
    } catch (const ArgumentException& error) {
        std::fprintf(stderr, "%s\n\n%s", error.what(), Usage);
        return 2;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 2;
    }
}
