#include "engine/app/outside.h"

#include <spawn.h>
#include <sys/wait.h>

#include <atomic>
#include <memory>
#include <thread>

#include "engine/app/engine.h"
#include "engine/rx/flow.h"
#include "engine/rx/run_to_end.h"
#include "engine/rx/time.h"

extern char** environ;

namespace engine {

namespace {

enum class End { Unknown, Well, Badly };

Flow<Unit> Watch(std::shared_ptr<const std::atomic<End>> end, Function<void()> failed)
{
    constexpr double soon = 10;  // seconds; what runs longer has found something to do
    const double until = Time().real + soon;
    while (*end == End::Unknown && Time().real < until) co_await NextFrame();
    if (*end == End::Badly) failed();
}

}

void StartOutside(std::vector<std::string> command, Function<void()> failed)
{
    std::vector<char*> arguments;
    for (auto& argument : command) arguments.push_back(argument.data());
    arguments.push_back(nullptr);
    pid_t child = 0;
    if (posix_spawnp(&child, arguments[0], nullptr, nullptr, arguments.data(), environ) != 0) {
        if (failed) failed();
        return;
    }
    const auto end = std::make_shared<std::atomic<End>>(End::Unknown);
    std::thread([child, end] {  // else it would stay as a zombie
        int status = 0;
        const bool isWell = waitpid(child, &status, 0) == child && WIFEXITED(status) && WEXITSTATUS(status) == 0;
        *end = isWell ? End::Well : End::Badly;
    })
        .detach();
    if (failed) RunToEnd(AsStream(Watch(end, std::move(failed)))).Subscribe().Detach();
}

}
