#include "engine/app/open_address.h"

#include <spawn.h>
#include <sys/wait.h>

#include <thread>

#include "engine/app/engine.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

extern char** environ;

namespace engine {

namespace {

struct Opener {
    Function<void(const std::string&)> open;
};

// No shell reads the address, so it can't say more than where to go.
void OpenOutside(const std::string& address)
{
    std::string program = "xdg-open", argument = address;
    char* arguments[] = {program.data(), argument.data(), nullptr};
    pid_t child = 0;
    if (posix_spawnp(&child, program.c_str(), nullptr, nullptr, arguments, environ) != 0) {
        return LogWarning("Nothing here opens " + address);
    }
    std::thread([child] { waitpid(child, nullptr, 0); }).detach();  // else it would stay as a zombie
}

}

bool OpenAddress(const std::string& address)
{
    const auto lower = ToLower(address);
    if (!lower.starts_with("https://") && !lower.starts_with("http://") && !lower.starts_with("market://")) {
        LogWarning("An address of this kind isn't opened: " + address);
        return false;
    }
    const auto& open = Own<Opener>().open;
    open ? open(address) : OpenOutside(address);
    return true;
}

void SetAddressOpener(Function<void(const std::string&)> opener) { Own<Opener>().open = std::move(opener); }

}
