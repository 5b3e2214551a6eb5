#include "framework/core/command_line_args.h"

#include "engine/core/exception.h"
#include "engine/core/process.h"
#include "engine/core/text.h"

namespace Brindle::CommandLineArgs {

bool Find(std::string_view key) { return ToLower(CommandLine()).find(" " + ToLower(key)) != std::string::npos; }

std::string GetValue(std::string_view key, std::string_view defaultValue)
{
    const std::string_view line = CommandLine();
    for (auto at = line.find(key); at != line.npos; at = line.find(key, at + 1)) {
        const std::string_view rest = line.substr(at + key.size());
        const auto value = rest.find_first_not_of(" =");
        if (value == 0) continue;  // another, longer switch
        if (value != rest.npos) return ExtractValue(rest.substr(value));
        break;
    }
    return std::string(defaultValue);
}

std::string ExtractValue(std::string_view text)
{
    std::string value;
    bool quoted = false;
    char previous = 0;
    for (const char c : text) {
        if (c == ' ' && !quoted) return value;
        if (c != '"') {
            value += c;
        } else if (quoted) {
            if (previous != '\\') return value;
            value += c;
        } else {
            quoted = true;
        }
        previous = c;
    }
    if (quoted) throw FormatException("The quotation marks are not closed.");
    return value;
}

}
