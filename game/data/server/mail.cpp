/*
 * Lists the fields of the mission and mail messages; the two requests that concern all mails have
 * none, and their replies are aliases without lines here.
 */
#include "game/data/server/mail.h"

namespace Orvane::Server {

FIELDS(ReceiveMissionRequest, MissionIDs)
FIELDS(ReceiveMissionResponse, BASE(FromServer), BASE(UserParts), Rewards, Passes)
FIELDS(ReceiveMailAttachmentRequest, MailIDs)
FIELDS(ReceiveMailAttachmentResponse, BASE(FromServer), BASE(UserParts), TreHun)
FIELDS(ReceiveMailAttachmentAllRequest)
FIELDS(ReadMailRequest, MailID)
FIELDS(ReadMailResponse, BASE(FromServer), Status, Mails)
FIELDS(DeleteMailAllRequest)

}
