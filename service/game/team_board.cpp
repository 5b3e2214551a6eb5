#include "service/game/team_board.h"

#include "engine/core/encoding.h"
#include "engine/core/random.h"

namespace service {

namespace {

constexpr TimeSpan teamsKept{3, 0, 0};
constexpr TimeSpan invitationsKept{0, 10, 0};

}

void TeamBoard::Tidy(DateTime now)
{
    std::erase_if(_teams, [&](const auto& one) { return now - one.second.Made > teamsKept; });
    for (auto& [player, invitations] : _invitations) {
        std::erase_if(invitations, [&](const auto& one) { return now - one.Made > invitationsKept; });
    }
    std::erase_if(_invitations, [](const auto& one) { return one.second.empty(); });
}

TeamBoard::Team* TeamBoard::Find(const std::string& code)
{
    const auto found = _teams.find(code);
    return found == _teams.end() ? nullptr : &found->second;
}

TeamBoard::Team& TeamBoard::Open(const std::string& code, const std::string& host, DateTime now)
{
    std::erase_if(_teams, [&](const auto& one) { return one.second.Host == host; });
    return _teams[code] = {.Host = host, .Key = ToHex(SecureRandom(16)), .Made = now};
}

}
