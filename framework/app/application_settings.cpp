/*
 * Holds the application's settings and applies them to logging and display. Settings reads the one
 * shared record from the content; Initialize then hands its values to Logging, HostDebugConsole
 * and Display and finally logs the Summary. The setters for logging change the field together with
 * the service behind it, so that the two agree.
 */
#include "framework/app/application_settings.h"

#include <algorithm>
#include <cmath>

#include "engine/app/content.h"
#include "engine/ui/camera.h"
#include "engine/ui/display.h"
#include "framework/core/debug_console.h"
#include "framework/rx/observable.h"

namespace Brindle::Host {

FIELDS(ApplicationSettings, EnableLogging, LogLevel, Vsync, TargetFrameRate, SleepTimeout, Orientation, ReferenceDevice,
       UseUICamera)

ApplicationSettings& ApplicationSettings::Settings()
{
    // The reading sits in the constructor so that it happens once, when Own makes the object, and
    // not at each call.
    struct Held {
        ApplicationSettings settings;
        Held()
        {
            ReadContentRecord("settings", "Configurations/ApplicationSettings", TypeOf<ApplicationSettings>(),
                              &settings);
        }
    };
    return Own<Held>().settings;
}

float ApplicationSettings::DeviceAspect()
{
    // Height by width, so an upright screen gives more than 1: 1000 by 2000 pixels give 2.
    const auto pixels = Display::Current().Pixels();
    return pixels.y / pixels.x;
}

void ApplicationSettings::SetEnableLog(bool enable)
{
    EnableLogging = enable;
    HostDebugConsole::SetEnabled(enable);
}

bool ApplicationSettings::GetEnableLog() { return HostDebugConsole::Enabled(); }

void ApplicationSettings::SetMinimunLevel(engine::LogLevel level)
{
    LogLevel = level;
    Logging::SetMinimumLevel(level);
}

void ApplicationSettings::Initialize()
{
    Logging::SetLoggerProvider(HostDebugConsoleLoggerProvider, "Skyvault");
    SetMinimunLevel(LogLevel);
    // This overwrites the loaded EnableLogging too; from here on the field tells the state of the
    // console, not what the content said.
    SetEnableLog(false);
    auto& display = Display::Current();
    display.SetMaySleep(SleepTimeout != -1);
    // Vsync goes before TargetFrameRate, which otherwise loses its fraction: 59.9 becomes 59.
    display.SetFrameRate(Vsync ? 0 : static_cast<int>(TargetFrameRate));
    if (UseUICamera) {
        constexpr std::uint32_t userInterface = 1u << 5;
        // The main camera can change later, so each new one has bit 5 cleared from its mask: 0xFF
        // becomes 0xDF. There may be none for a while, hence the test for null. Detach lets the
        // watch go on after this method, as nobody keeps the subscription.
        Observable::ObserveEveryValueChanged([] { return Camera::Main(); })
            .Subscribe([](const Ref<Camera>& main) {
                if (main) main->cullingMask &= ~userInterface;
            })
            .Detach();
    }
    SetResolution(Resolution(), Orientation);
    Logging::LogInformation(AppLogEvents::Custom_Build_Event, Summary());
}

std::string ApplicationSettings::Summary() const
{
    const auto flag = [](bool value) { return value ? "True" : "False"; };
    return Format("Game Settinigs {{\n  Log Settings {{\n    Log Level={0}\n  }},\n", Name(LogLevel)) +
           Format("  Game Frame Settings {{\n    VSYNC={0},\n    FPS={1}({2}),\n  }},\n", flag(Vsync), TargetFrameRate,
                  Vsync ? "Disable" : "Enable") +
           Format("  Screen Settings {{\n    Sleep={0},\n    Referece Device={1},\n    Resolution={2},\n",
                  SleepTimeout == -1 ? "Never" : std::to_string(SleepTimeout), Name(ReferenceDevice), Resolution()) +
           Format("    Safe Area={0},\n    Aspect={1},\n    Device Aspect={2}\n  }},\n  UI Settings {{\n  }},\n}}",
                  SafeArea(), Aspect(), DeviceAspect());
}

void ApplicationSettings::SetResolution(const Size& size, ScreenSettings::Orientation orientation)
{
    const auto screen = Display::Current().Pixels();
    // Landscape is measured by height, portrait by width, and the scale never exceeds 1. In
    // portrait, 750 by 1334 on a screen 1500 wide gives 0.5 and so 375 by 667; on a screen 750
    // wide or narrower the size stays as it is. Fractions of a pixel are cut off.
    const float scale = std::min(
        1.0f, orientation == ScreenSettings::Orientation::Landscape ? size.Height / screen.y : size.Width / screen.x);
    Display::Current().SetResolution({std::trunc(size.Width * scale), std::trunc(size.Height * scale)});
}

}
