#include <sys/stat.h>

#include <cstdio>
#include <exception>
#include <filesystem>
#include <string>

#include "engine/core/environment.h"
#include "engine/core/exception.h"
#include "engine/core/files.h"
#include "engine/core/text.h"
#include "service/web/serve.h"

// The services without the game, for a machine that only serves. `./play --serve` starts the same ones.
namespace {

constexpr const char* Usage =
    "server PORT FOLDER [CERTIFICATE KEY]    keeps its players in the folder; the rooms are on the next port\n";

service::ServeSettings ReadSettings(int count, char** arguments)
{
    if (count != 3 && count != 5) throw engine::ArgumentException(Usage);
    const auto path = [&](int at) { return std::filesystem::absolute(arguments[at]).lexically_normal().string(); };
    service::ServeSettings settings;
    settings.Port = engine::ParseNumber<std::uint16_t>(arguments[1]);
    settings.Services.Folder = path(2);
    if (count == 5) settings.Tls = {.Certificate = path(3), .Key = path(4)};
    return settings;
}

}

int main(int count, char** arguments)
{
    umask(077);
    try {
        const auto settings = ReadSettings(count, arguments);
        engine::CreateFolder(settings.Services.Folder);
        const engine::FileLock lock(settings.Services.Folder + "/lock");
        if (!lock.IsHeld()) throw engine::IOException("Another process serves \"" + settings.Services.Folder + "\".");
        std::filesystem::current_path(engine::ProgramFolder() + "/../..");  // where the content lies
        service::Serve(settings);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 2;
    }
}
