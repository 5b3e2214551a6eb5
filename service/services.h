#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/date_time.h"

// The services that the game talks to: who the players are, what they own, what may be said. They answer requests as
// they would come over the network, wherever they run:
//
//     "/api/Login"                the functions of game/data/server/functions.h
//     "/Invite/api/Create"        those that bring teams together
//     "/NGWord/api/Validate"      whether a text may be shown to others
//     "/Account/api/GetTime"      the functions of game/data/server/account_service.h
namespace service {

struct Request {
    std::string Method = "POST";
    std::string Path;
    std::vector<std::pair<std::string, std::string>> Headers;
    std::string Body;
    std::string From;  // the address of the device that asks; empty in the game's own process
};

struct Reply {
    int Status = 200;  // 0: there was nobody to answer
    std::string Body;
    double Delay = 0;  // when the reply arrives, in seconds of the caller's clock
};

struct Settings {
    // Where everything is kept: a folder, or the address of a database that many processes may share, such as
    // "postgresql://HOST/NAME". Empty: nowhere, it ends with the process.
    std::string Folder;
    std::string Content = "content";  // where the tables and the services' own settings lie
    std::function<engine::DateTime()> UtcNow = engine::DateTime::UtcNow;
    std::optional<std::uint64_t> Seed;  // for draws that can be repeated
    bool IsTutorialSkipped = false;     // by all who begin
};

// What can stand between a player and his reply. It may change from one request to the next.
struct Trouble {
    double Delay = 0;  // of every reply, in seconds; the request takes effect at once
    bool IsAbsent = false;
    bool IsInMaintenance = false;  // the game server alone; accounts go on
    std::string LowestAppVersion;  // older apps are sent to the store; empty: none is
    std::set<std::string> BannedPlayers;
    std::set<std::string> Balancers;  // addresses whose word counts for whom they ask
};

// One caller at a time, as many of these side by side as share a database. What was acknowledged is kept, whenever the
// process ends.
class Services {
public:
    explicit Services(Settings settings = {});  // an IOException if its folder or tables can't be used
    ~Services();

    Reply Answer(const Request& request);                   // never throws
    std::string WhoAsks(const Request& request) const;      // whose turn it takes: his session, or else his address
    std::string PlayerOf(const std::string& ticket) const;  // whose session ticket it is; empty if nobody's
    bool MayBeRead(const std::string& text) const;          // by others

    service::Trouble Trouble;

private:
    void HearOperator();

    struct Parts;
    std::unique_ptr<Parts> _parts;
};

}
