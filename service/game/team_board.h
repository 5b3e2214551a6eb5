#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/date_time.h"
#include "service/names.h"
#include "service/store/database.h"

namespace service {

// Where players leave word for each other's teams. Word that nobody takes is forgotten after a while.
class TeamBoard {
public:
    explicit TeamBoard(Database& database);

    struct Team {
        struct SentAway {
            std::string Player;
            std::int64_t At = 0;
        };

        std::string Host;
        std::string Key;                    // with it the host answers who asks
        std::vector<std::string> Asking;    // those who still wait for an answer
        std::vector<std::int64_t> AskedAt;  // in their order
        std::vector<std::string> Accepted;
        std::vector<SentAway> Refused;  // lately, somebody as often as he was
    };
    struct Invitation {
        std::string TeamCode;
        std::string From;
    };

    std::optional<Team> Find(const std::string& code, DateTime now);            // none if there is no such team
    Team Open(const std::string& code, const std::string& host, DateTime now);  // a host has one team
    void Change(const std::string& code, const Team& team);
    static void Ask(Team& team, const std::string& player, DateTime now);
    static bool StopAsking(Team& team, const std::string& player);  // false: he doesn't ask, or no longer
    static bool MustWait(const Team& team, const std::string& player, DateTime now);  // with the next question

    std::vector<Invitation> InvitationsOf(const std::string& player, DateTime now);      // the oldest first
    void Invite(const std::string& player, const Invitation& invitation, DateTime now);  // instead of any like it
    void Reject(const std::string& player, const std::string& teamCode, DateTime now);
    void Accept(const std::string& player, const std::string& teamCode);
    int CountRejected(const std::string& player, const std::string& from, DateTime now);  // in the last ten minutes

    void Tidy(DateTime now);

private:
    Database& _database;
};

}
