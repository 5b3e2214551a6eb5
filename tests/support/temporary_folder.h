#pragma once

#include <unistd.h>

#include <string>

#include "engine/core/files.h"

// A folder of the test's own, gone with it. Tests run side by side, so its name holds the process.
struct TemporaryFolder {
    static inline int made = 0;
    std::string path = "/tmp/skyvault_test_" + std::to_string(getpid()) + "_" + std::to_string(++made);
    TemporaryFolder() { engine::CreateFolder(path); }
    ~TemporaryFolder() { engine::RemoveFolder(path, true); }
    TemporaryFolder(const TemporaryFolder&) = delete;
};
