/*
 * Tells about the process and its machine from the environment and from Linux's /proc and /sys.
 * The command line is read once, at first use; SetCommandLine changes only the text kept here.
 */
#include "engine/core/process.h"

#include <cstdlib>
#include <filesystem>

#include "engine/core/exception.h"
#include "engine/core/files.h"
#include "engine/core/text.h"

namespace engine {

namespace {

std::string OwnCommandLine()
{
    std::string line;
    // A zero byte ends each argument. The length is given because "\0" alone would make an empty
    // view.
    for (const auto& argument : Split(ReadFile("/proc/self/cmdline"), std::string_view("\0", 1), true)) {
        if (!line.empty()) line += ' ';
        line += argument.find(' ') == argument.npos ? argument : '"' + argument + '"';
    }
    return line;
}

std::string& Line()
{
    static std::string line = OwnCommandLine();
    return line;
}

}

std::optional<std::string> GetVariable(const std::string& name)
{
    const char* value = std::getenv(name.c_str());
    // A variable that is set but empty gives an empty string, not none.
    return value ? std::optional<std::string>(value) : std::nullopt;
}

void SetVariable(const std::string& name, const std::optional<std::string>& value)
{
    // Both calls fail for a name that is empty or contains an equals sign.
    const int failed = value ? setenv(name.c_str(), value->c_str(), 1) : unsetenv(name.c_str());
    if (failed) throw ArgumentException("\"" + name + "\" is no name for an environment variable.");
}

const std::string& CommandLine() { return Line(); }
void SetCommandLine(std::string line) { Line() = std::move(line); }

std::string DeviceModel()
{
    constexpr const char* file = "/sys/devices/virtual/dmi/id/product_name";
    return FileExists(file) ? Trim(ReadFile(file)) : "PC";
}

const std::string& ProgramFolder()
{
    static const std::string folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    return folder;
}

}
