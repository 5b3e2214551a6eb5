#pragma once

#include "engine/core/log.h"

namespace engine {

// Hears all that is logged, beside the sink, while it lives. It is called on the thread that speaks, and must not log.
class LogListener {
public:
    explicit LogListener(LogSink heard);
    ~LogListener();
    LogListener(const LogListener&) = delete;
    LogListener& operator=(const LogListener&) = delete;

    void Hear(LogLevel level, std::string_view message) const { _heard(level, message); }

private:
    LogSink _heard;
};

}
