#include <sys/stat.h>

#include <cstdio>
#include <exception>
#include <filesystem>
#include <optional>
#include <string>

#include "engine/core/exception.h"
#include "engine/core/files.h"
#include "engine/core/process.h"
#include "engine/core/text.h"
#include "service/store/storage.h"
#include "service/web/serve.h"

// The services without the game, for a machine that only serves. `./play --serve` starts the same ones.
namespace {

constexpr const char* Usage =
    "server PORT FOLDER [CERTIFICATE KEY]    keeps its players in the folder; the rooms are on the next port\n"
    "server PORT postgresql://... [...]      keeps them in a database; any number of servers may share it\n";

service::ServeSettings ReadSettings(int count, char** arguments)
{
    if (count != 3 && count != 5) throw engine::ArgumentException(Usage);
    const auto path = [&](int at) { return std::filesystem::absolute(arguments[at]).lexically_normal().string(); };
    service::ServeSettings settings;
    settings.Port = engine::ParseNumber<std::uint16_t>(arguments[1]);
    const std::string place = arguments[2];
    settings.Services.Folder = service::IsShared(place) ? place : path(2);
    if (count == 5) settings.Tls = {.Certificate = path(3), .Key = path(4)};
    return settings;
}

}

int main(int count, char** arguments)
{
    umask(077);
    try {
        const auto settings = ReadSettings(count, arguments);
        const auto& folder = settings.Services.Folder;
        std::optional<engine::FileLock> lock;
        if (folder.starts_with("/")) {
            engine::CreateFolder(folder);
            lock.emplace(folder + "/lock");
            if (!lock->IsHeld())
                throw engine::IOException("A server is already running with \"" + folder +
                                          "\". End it first, or choose another folder.");
        }
        std::filesystem::current_path(engine::ProgramFolder() + "/../..");  // where the content lies
        service::Serve(settings);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 2;
    }
}
