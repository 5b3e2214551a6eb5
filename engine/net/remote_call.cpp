#include "engine/net/remote_call.h"

#include <algorithm>

#include "engine/core/exception.h"
#include "engine/core/text.h"

namespace engine::net {

namespace {

std::vector<RemoteCall*>& Added()
{
    static std::vector<RemoteCall*> calls;
    return calls;
}

const std::vector<RemoteCall*>& Numbered()
{
    auto& all = Added();
    if (!all.empty() && all.front()->number < 0) {
        std::ranges::sort(all, {}, &RemoteCall::name);
        for (std::size_t i = 0; i < all.size(); ++i) all[i]->number = static_cast<std::int16_t>(i);
    }
    return all;
}

}

void AddCalls(std::string_view type, std::string_view names, Rights rights, std::initializer_list<RemoteCall*> calls)
{
    auto call = calls.begin();
    for (const auto& name : Split(names, ",")) {
        (*call)->name = std::string(type) + "." + Trim(name);
        (*call)->rights = rights;
        Added().push_back(*call++);
    }
}

std::int16_t NumberOf(const RemoteCall& call)
{
    Numbered();
    return call.number;
}

const RemoteCall& CallWith(std::int16_t number)
{
    const auto& all = Numbered();
    const auto index = static_cast<std::size_t>(number);
    if (index >= all.size()) throw FormatException("no such call: " + std::to_string(number));
    return *all[index];
}

}
