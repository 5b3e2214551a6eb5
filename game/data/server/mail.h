/*
 * Holds the messages that fetch rewards and tend the mail box.
 */
#pragma once

#include "game/data/server/user_parts.h"

// The mail box and the rewards of missions.
namespace Orvane::Server {

struct ReceiveMissionRequest {
    std::vector<std::string> MissionIDs;
};
struct ReceiveMissionResponse : FromServer, UserParts {
    std::vector<AnyItem> Rewards;
    Parts<UserPass> Passes;
};

struct ReceiveMailAttachmentRequest {
    std::vector<std::string> MailIDs;
};
struct ReceiveMailAttachmentResponse : FromServer, UserParts {
    Parts<UserTreasureHunter> TreHun;
};

struct ReceiveMailAttachmentAllRequest {};
using ReceiveMailAttachmentAllResponse = ReceiveMailAttachmentResponse;

struct ReadMailRequest {
    std::string MailID;
};
// This also answers DeleteMailAll. Mails is the whole list: present but empty it clears the box,
// absent it leaves the box as it was.
struct ReadMailResponse : FromServer {
    Part<UserStatus> Status;
    Parts<UserMail> Mails;
};

struct DeleteMailAllRequest {};
using DeleteMailAllResponse = ReadMailResponse;

}
