#pragma once

#include "service/services.h"
#include "tests/service/store.h"
#include "tools/month/device.h"

// The services with a clock that the test moves, and a device that asks them.

using tools::Device;

inline engine::DateTime testTime;

inline service::Settings TestSettings(const std::string& folder = "")
{
    testTime = engine::DateTime(2024, 5, 1, 3, 0, 0, engine::DateTimeKind::Utc);  // noon of a Wednesday in the game
    return {.Folder = StoreIn(folder), .UtcNow = [] { return testTime; }, .Seed = 1, .IsTutorialSkipped = false};
}
