/*
 * Turns the kind and address of content into a path, reads the file there as text or into a
 * record, and reports records that fail to load. The path is worked out anew on each call, so a
 * file that appears later is found.
 */
#include "engine/app/content.h"

#include <algorithm>

#include "engine/core/exception.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/process.h"

namespace engine {

std::string ContentPath(std::string_view kind, std::string_view address)
{
    // The address becomes part of a path. ".." is refused anywhere, even within a name such as
    // "a..b".
    const bool leadsOut = address.empty() || address.starts_with('/') || address.find("..") != std::string_view::npos ||
                          address.find('\\') != std::string_view::npos || address.find('\0') != std::string_view::npos;
    if (leadsOut) throw ArgumentException("\"" + std::string(address) + "\" is no address");
    std::string path;
    path.append("/").append(kind).append("/").append(address);
    static constexpr std::string_view raw[] = {".png", ".svg", ".ttf", ".otf", ".wav", ".acb"};
    // "home/strengthen" of the kind "animations" becomes "/animations/home/strengthen.json"; a
    // picture keeps its name.
    if (std::ranges::none_of(raw, [&](std::string_view ending) { return address.ends_with(ending); })) path += ".json";

    // Without a running engine, the default settings name the folder.
    const std::string folder = Engine::IsRunning() ? Engine::Current().Settings().content : EngineSettings().content;
    const std::string written = folder + path;
    const std::string made = ProgramFolder() + "/content" + path;
    // The written file goes first. If neither exists, its path is returned all the same.
    return !FileExists(written) && FileExists(made) ? made : written;
}

bool HasContent(std::string_view kind, std::string_view address) { return FileExists(ContentPath(kind, address)); }

std::string ReadContent(std::string_view kind, std::string_view address)
{
    return ReadFile(ContentPath(kind, address));
}

void ReadContentRecord(std::string_view kind, std::string_view address, const Type& type, void* value)
{
    const auto source = std::string(kind) + "/" + std::string(address);
    try {
        std::vector<JsonProblem> problems;
        ReadJson(ReadContent(kind, address), source, type, value, &problems);
        for (const auto& problem : problems) LogWarning(source + ":" + problem.path + ": " + problem.message);
    } catch (...) {
        // The error ends here: the caller gets no sign of it and goes on with value as far as it
        // was filled.
        ReportDamage(source);
    }
}

void ReportDamage(const std::string& file)
{
    // Takes the error being handled, so this has to be called from within a catch.
    LogError(file, std::current_exception());
    if (Engine::IsRunning()) Own<ContentDamage>().found.OnNext(file);
}

}
