#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>

// The platform's own log. The game decides where it goes; until then warnings and errors reach the console.
namespace engine {

enum class LogLevel { Trace, Debug, Information, Warning, Error, Critical, None };

void Log(LogLevel level, std::string_view message);
void LogWarning(std::string_view message);
void LogError(std::string_view message);
void LogError(std::string_view where, const std::exception_ptr& error);

// For faults that would repeat each frame: the same text is logged once in the life of the process.
void LogOnce(LogLevel level, const std::string& message);

using LogSink = std::function<void(LogLevel, std::string_view)>;
LogSink SetLogSink(LogSink sink);  // yields the one before; an empty one brings the console back

}
