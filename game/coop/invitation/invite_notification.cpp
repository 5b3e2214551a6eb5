/*
 * Keeps the invitations to this player current and answers them. The polling runs Ask, whose
 * replies renew _invitations, and TryGetRequester takes them out one by one.
 */
#include "game/coop/invitation/invite_notification.h"

#include "engine/app/engine.h"
#include "game/coop/invitation/invitation_helper.h"
#include "game/server/server_api.h"
#include "game/state/gv.h"

namespace Orvane {

InviteNotification& InviteNotification::Instance() { return Own<InviteNotification>(); }

bool InviteNotification::TryGetRequester(InviteData& invite) { return _invitations.TryTake(invite); }

Stream<Unit> InviteNotification::Ask()
{
    // Checked in each round, so nothing is sent once the login is over.
    if (InvitationHelper::ChangedNonce()) return {};
    const auto question = ServerAPI::GetInviteTeamAsObservable({.UserID = gv::Instance().CurrentUser.UserID()});
    return InvitationHelper::AskQuietly(question).Map([this](const auto& reply) {
        // A failed question leaves the old list as it is; it does not count as an empty one.
        if (!reply) return;
        std::vector<InviteData> invitations;
        for (const auto& [teamCode, inviter] : reply->TeamCodes) invitations.push_back({teamCode, inviter});
        _invitations.Renew(invitations);
    });
}

// Nobody asks meanwhile: an older list would bring the invitation back.
Stream<Unit> InviteNotification::Answer(std::string teamCode, bool isAccepted)
{
    // Deferred, so that the polling is held only once somebody subscribes, and Finally is then
    // sure to release it. On failure the Remove is skipped but the hold still ends, which starts a
    // new question at once.
    return Defer([this, teamCode, isAccepted] {
        _polling.Hold(true);
        return ServerAPI::RejectInviteTeamAsObservable({.TeamCode = teamCode, .IsAccepted = isAccepted})
            .Map([this, teamCode](const auto&) { _invitations.Remove(teamCode); })
            .Finally([this] { _polling.Hold(false); });
    });
}

}
