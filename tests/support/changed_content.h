#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "engine/core/files.h"

// The project's content with one file changed, below the folder; without a text it is missing there.
inline std::string ContentWith(const std::string& folder, const std::string& file,
                               const std::optional<std::string>& text)
{
    namespace fs = std::filesystem;
    for (const auto& original : engine::ListFiles("content", true)) {
        const fs::path copy = folder + "/" + original;
        fs::create_directories(copy.parent_path());
        if (original != "content/" + file) fs::create_symlink(fs::absolute(original), copy);
    }
    if (text) engine::WriteFile(folder + "/content/" + file, *text);
    return folder + "/content";
}
