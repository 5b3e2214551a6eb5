/*
 * Catches log lines in a list while the object lives: the constructor sets the game's console
 * provider, a sink collects what arrives, and the destructor puts the former sink back.
 */
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "framework/core/debug_console.h"

// What the game's log would show on the console meanwhile.
struct LogLines {
    std::vector<std::pair<engine::LogLevel, std::string>> lines;

    LogLines() { Brindle::Logging::SetLoggerProvider(Brindle::Host::HostDebugConsoleLoggerProvider, "test"); }
    ~LogLines()
    {
        engine::SetLogSink(_before);
        Brindle::Logging::SetLoggerProvider(Brindle::EmptyLoggerProvider, "");
        Brindle::Logging::SetMinimumLevel(engine::LogLevel::Information);
    }
    LogLines(const LogLines&) = delete;

    std::string Text() const  // of all lines
    {
        std::string text;
        for (const auto& line : lines) text += line.second;
        return text;
    }
    std::string Last() const  // without the coloured head and the blank lines
    {
        if (lines.empty()) return "";
        const std::string& text = lines.back().second;
        // A head, a newline, Hello and two newlines give Hello: the 2 takes off the newlines at
        // the end.
        const auto begin = text.find('\n') + 1;
        return text.substr(begin, text.size() - begin - 2);
    }

private:
    // Declared after lines, which the sink fills; it holds this, so the object mustn't be copied.
    engine::LogSink _before =
        engine::SetLogSink([this](engine::LogLevel level, std::string_view text) { lines.emplace_back(level, text); });
};
