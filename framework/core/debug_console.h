#pragma once

#include <memory>
#include <string_view>

#include "framework/core/logging.h"

namespace Brindle::Host {

namespace AppLogEvents {

inline const EventId Custom_Build_Event{1000};
inline const EventId Compilation_Pipeline_Reporter_Event{1001};
inline const EventId Update_Ruleset_Event{1002};

}

// The way from the game's log to the platform's console, with a switch.
namespace HostDebugConsole {

bool Enabled();
void SetEnabled(bool enabled);  // says so in the console, as far as it is still on
void Log(LogLevel level, std::string_view message);
void LogInformation(std::string_view message);

}

// Writes each message as a coloured block with its level and event.
std::unique_ptr<Logger> HostDebugConsoleLoggerProvider(std::string_view category);

}
