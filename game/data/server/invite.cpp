/*
 * Lists the fields of the team messages, where the Key that CreateResponse brings goes back in
 * AcceptRequest; Reject uses the same types as Accept, so the function called is what tells yes
 * from no.
 */
#include "game/data/server/invite.h"

namespace Orvane::Server {

FIELDS(CreateRequest, UserID, TeamCode)
FIELDS(CreateResponse, BASE(FromServer), Key)
FIELDS(RequestRequest, UserID, TeamCode)
FIELDS(RequestResponse, BASE(FromServer))
FIELDS(AcceptRequest, TeamCode, UserID, Key)
FIELDS(AcceptResponse, BASE(FromServer))
FIELDS(GetRequest, TeamCode)
FIELDS(GetResponse, BASE(FromServer), Request, Accept)
FIELDS(GetInviteTeamRequest, UserID)
FIELDS(GetInviteTeamResponse, BASE(FromServer), TeamCodes)
FIELDS(RequestInviteTeamRequest, RequestUserID, UserID, TeamCode)
FIELDS(RequestInviteTeamResponse, BASE(FromServer))
FIELDS(RejectInviteTeamRequest, TeamCode, IsAccepted)
FIELDS(RejectInviteTeamResponse, BASE(FromServer))

}
