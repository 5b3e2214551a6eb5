#pragma once

#include <optional>
#include <string>

#include "engine/app/engine.h"
#include "engine/core/date_time.h"
#include "service/web/serve.h"

// What the game is told when it is started.
struct Options {
    bool help = false;
    std::optional<std::string> journey;
    std::string shots = "build/shots";
    std::string scene = "Startup";
    std::optional<engine::DateTime> now;
    std::string link;
    bool skipTutorial = false;
    bool window = false;
    engine::EngineSettings engine;
    std::optional<service::ServeSettings> serve;
    std::string server;       // whose services the game uses; empty: its own
    std::string certificate;  // by which it knows them
};

extern const char* const Usage;

Options ReadOptions(int count, char** arguments);  // an ArgumentException for what it doesn't know
