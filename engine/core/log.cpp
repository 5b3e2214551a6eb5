#include "engine/core/log.h"

#include <unistd.h>

#include <cstdio>
#include <set>

#include "engine/core/color.h"
#include "engine/core/exception.h"
#include "engine/core/fields.h"
#include "engine/core/text.h"

namespace engine {

namespace {

// "<color=lime>x</color>" as a terminal understands it, or without the marks where there is no terminal.
std::string Painted(std::string_view text, bool terminal)
{
    constexpr std::string_view open = "<color=", close = "</color>";
    std::string result;
    for (std::size_t at; (at = text.find('<')) != text.npos;) {
        result += text.substr(0, at);
        text.remove_prefix(at);
        const auto end = text.find('>');
        if (text.starts_with(close)) {
            if (terminal) result += "\x1b[0m";
            text.remove_prefix(close.size());
        } else if (Color color; text.starts_with(open) && end != text.npos &&
                                Color::TryParse(text.substr(open.size(), end - open.size()), color)) {
            if (terminal)
                result += Format("\x1b[38;2;{0:F0};{1:F0};{2:F0}m", color.r * 255, color.g * 255, color.b * 255);
            text.remove_prefix(end + 1);
        } else {
            result += '<';
            text.remove_prefix(1);
        }
    }
    return result.append(text);
}

void ToConsole(LogLevel level, std::string_view message)
{
    static const bool terminal = ::isatty(STDERR_FILENO) == 1;
    if (level < LogLevel::Information || level == LogLevel::None) return;
    const std::string mark = level == LogLevel::Information ? "" : ToLower(Name(level)) + ": ";
    std::fputs((mark + Painted(message, terminal) + '\n').c_str(), stderr);
}

LogSink& Sink()
{
    static LogSink sink = ToConsole;
    return sink;
}

}

const EnumTable& NamesOf(Tag<LogLevel>)
{
    static const EnumTable table("Trace, Debug, Information, Warning, Error, Critical, None");
    return table;
}

LogSink SetLogSink(LogSink sink) { return std::exchange(Sink(), sink ? std::move(sink) : ToConsole); }

void Log(LogLevel level, std::string_view message) { Sink()(level, message); }
void LogWarning(std::string_view message) { Log(LogLevel::Warning, message); }
void LogError(std::string_view message) { Log(LogLevel::Error, message); }

void LogError(std::string_view where, const std::exception_ptr& error)
{
    LogError(std::string(where) + ": " + Describe(error));
}

void LogOnce(LogLevel level, const std::string& message)
{
    static std::set<std::string> told;
    if (told.insert(message).second) Log(level, message);
}

}
