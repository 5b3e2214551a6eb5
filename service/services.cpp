#include "service/services.h"

#include "engine/core/json.h"
#include "game/data/server/envelope.h"

namespace service {

namespace {

Reply Refuse(int code)
{
    const Orvane::Server::InternalServerException body{0, std::to_string(code), "OrvaneBaseException"};
    return {400, engine::ToJson(body)};
}

}

struct Services::Parts {
    Settings settings;
};

Services::Services(Settings settings) : _parts(std::make_unique<Parts>(std::move(settings))) {}
Services::~Services() = default;

Reply Services::Answer(const Request&)
{
    if (Trouble.IsAbsent) return {.Status = 0};
    auto reply = Refuse(Trouble.IsInMaintenance ? -999993 : 11002);
    reply.Delay = Trouble.Delay;
    return reply;
}

std::string Services::PlayerOf(const std::string&) const { return {}; }

}
