#include "engine/app/open_address.h"

#include "engine/app/engine.h"
#include "engine/app/outside.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

namespace engine {

namespace {

struct Opener {
    Function<void(const std::string&)> open;
};

}

bool OpenAddress(const std::string& address, Function<void()> failed)
{
    const auto lower = ToLower(address);
    if (!lower.starts_with("https://") && !lower.starts_with("http://") && !lower.starts_with("market://")) {
        LogWarning("An address of this kind isn't opened: " + address);
        return false;
    }
    const auto& open = Own<Opener>().open;
    if (open) return open(address), true;
    StartOutside({"xdg-open", address}, [address, failed] {
        LogWarning("Nothing here opens " + address);
        if (failed) failed();
    });
    return true;
}

void SetAddressOpener(Function<void(const std::string&)> opener) { Own<Opener>().open = std::move(opener); }

}
