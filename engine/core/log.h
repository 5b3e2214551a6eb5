#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>

// The one log of engine, game and services; the framework's Logging ends here too. Without a sink it goes to the
// console, from Information on, where <color=lime>text</color> shows in its colour.
namespace engine {

enum class LogLevel { Trace, Debug, Information, Warning, Error, Critical, None };

class EnumTable;
template<class T> struct Tag;
const EnumTable& NamesOf(Tag<LogLevel>);  // so that Name and Parse know the levels

void Log(LogLevel level, std::string_view message);
void LogWarning(std::string_view message);
void LogError(std::string_view message);
void LogError(std::string_view where, const std::exception_ptr& error);

// For faults that would repeat each frame: each sink gets the same text once.
void LogOnce(LogLevel level, const std::string& message);

using LogSink = std::function<void(LogLevel, std::string_view)>;
LogSink SetLogSink(LogSink sink);  // yields the one before; an empty one brings the console back

}
