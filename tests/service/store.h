#pragma once

#include <unistd.h>

#include <string>

#include "engine/core/process.h"
#include "engine/core/text.h"
#include "service/store/database.h"

// Where the services of a test keep their players: in its folder, in memory if there is none. With
// STORE=postgresql://HOST/NAME they do so there, each folder in a schema of its own.
inline std::string StoreIn(const std::string& folder)
{
    static int made = 0;
    const auto shared = engine::GetVariable("STORE").value_or("");
    if (shared.empty()) return folder;
    auto schema = folder.empty() ? "memory_" + std::to_string(getpid()) + "_" + std::to_string(++made) : folder;
    schema = engine::Replace(schema, "/", "_");
    service::Database(shared).Run(("CREATE SCHEMA IF NOT EXISTS " + schema).c_str());
    return shared + (shared.find('?') == std::string::npos ? "?" : "&") + "options=-csearch_path%3D" + schema;
}

inline std::string DatabaseIn(const std::string& folder)
{
    const auto place = StoreIn(folder);
    return place == folder ? folder + "/services.sqlite" : place;
}
