/*
 * Keeps the table of functions by address, which GameFunction objects enter as they are
 * constructed and the server searches for each call.
 */
#include "service/game/game_function.h"

#include <map>

namespace service {

namespace {

auto& Functions()
{
    // Built on first use, so it is there whichever file's global objects are constructed first.
    static std::map<std::string_view, const GameFunction*> functions;
    return functions;
}

}

GameFunction::GameFunction(const char* path, Kind kind, Runner run) : _kind(kind), _run(std::move(run))
{
    // The key is a view of the path and doesn't copy it, so the text must live as long as the
    // table. For a path entered twice, the first stays.
    Functions().emplace(path, this);
}

const GameFunction* GameFunction::Find(std::string_view path)
{
    const auto found = Functions().find(path);
    return found == Functions().end() ? nullptr : found->second;
}

}
