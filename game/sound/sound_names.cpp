/*
 * Searches the sound folder for files whose names, without extension, start with at least one of
 * the given beginnings.
 */
#include "game/sound/sound_names.h"

#include <algorithm>
#include <filesystem>

#include "engine/app/content.h"
#include "engine/core/files.h"
#include "framework/names.h"

namespace Orvane {

std::vector<std::string> SoundsNamed(std::initializer_list<std::string_view> beginnings)
{
    std::vector<std::string> names;
    // This file only leads to the folder: its name is cut off again below.
    const std::filesystem::path any = ContentPath("sounds", "bgm_title.acb");
    for (const auto& file : ListFiles(any.parent_path())) {
        std::string name = std::filesystem::path(file).stem();
        const auto fits = [&name](std::string_view beginning) { return name.starts_with(beginning); };
        if (std::ranges::any_of(beginnings, fits)) names.push_back(std::move(name));
    }
    return names;
}

}
