#include "service/places.h"

#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>

namespace service {

namespace {

constexpr std::size_t filesForOthers = 100;      // the store, the log, what libraries open for a moment
constexpr std::size_t memoryOfOne = 128 * 1024;  // with what the system keeps for it
constexpr std::size_t sweepEvery = 1000;

}

std::size_t FindPlaces()
{
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);  // where that is refused, the former number holds
    getrlimit(RLIMIT_NOFILE, &files);
    const auto memory =
        static_cast<std::size_t>(sysconf(_SC_PHYS_PAGES)) * static_cast<std::size_t>(sysconf(_SC_PAGESIZE));
    const auto all = std::min<std::size_t>(files.rlim_cur, memory / 2 / memoryOfOne);
    return (std::max(all, 2 * filesForOthers) - filesForOthers) / 2;
}

Origins::Origin Origins::Enter(const std::string& address)
{
    if (_untilSwept-- == 0) {
        std::erase_if(_all, [](const auto& one) { return one.second.use_count() == 1; });
        _untilSwept = sweepEvery;
    }
    auto& known = _all[address];
    if (!known) known = std::make_shared<const std::string>(address);
    return known;
}

}
