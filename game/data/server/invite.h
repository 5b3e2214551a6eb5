#pragma once

#include <utility>

#include "game/data/server/envelope.h"

// How players find each other's teams.
namespace Orvane::Server {

struct CreateRequest {
    std::string UserID;
    std::string TeamCode;
};
struct CreateResponse : FromServer {
    std::string Key;  // the host answers with it who may join
};

struct RequestRequest {
    std::string UserID;
    std::string TeamCode;
};
struct RequestResponse : FromServer {};

struct AcceptRequest {
    std::string TeamCode;
    std::string UserID;
    std::string Key;
};
struct AcceptResponse : FromServer {};

using RejectRequest = AcceptRequest;
using RejectResponse = AcceptResponse;

struct GetRequest {
    std::string TeamCode;
};
struct GetResponse : FromServer {
    std::vector<std::string> Request;  // who asked to join
    std::vector<std::string> Accept;   // who may
};

struct GetInviteTeamRequest {
    std::string UserID;
};
struct GetInviteTeamResponse : FromServer {
    std::vector<std::pair<std::string, std::string>> TeamCodes;  // the key is the code of the team that invites
};

struct RequestInviteTeamRequest {
    std::string RequestUserID;
    std::string UserID;
    std::string TeamCode;
};
struct RequestInviteTeamResponse : FromServer {};

struct RejectInviteTeamRequest {
    std::string TeamCode;
    bool IsAccepted = false;  // he comes: the invitation has done its work
};
struct RejectInviteTeamResponse : FromServer {};

}
