#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/date_time.h"
#include "service/names.h"

namespace service {

// Where players leave word for each other's teams. It is forgotten with the process, as the teams themselves are, and
// word that nobody takes is removed after a while.
class TeamBoard {
public:
    struct Team {
        std::string Host;
        std::string Key;  // with it the host answers who asks
        std::vector<std::string> Asking;
        std::vector<std::string> Accepted;
        DateTime Made;
    };
    struct Invitation {
        std::string TeamCode;
        std::string From;
        DateTime Made;
    };

    void Tidy(DateTime now);

    Team* Find(const std::string& code);                                         // none if there is no such team
    Team& Open(const std::string& code, const std::string& host, DateTime now);  // a host has one team

    std::vector<Invitation>& InvitationsOf(const std::string& player) { return _invitations[player]; }

private:
    std::map<std::string, Team> _teams;
    std::map<std::string, std::vector<Invitation>> _invitations;  // by who is invited
};

}
