/*
 * Learns a host's decision by looking at the team on the server again and again. While the
 * player's ID stands in Request it is open; once it is gone from there, its presence in Accept
 * means yes and its absence no.
 */
#include "game/coop/invitation/join_accept_notification.h"

#include <algorithm>

#include "engine/rx/time.h"
#include "game/coop/invitation/invitation_helper.h"
#include "game/server/server_api.h"
#include "game/state/gv.h"

namespace Orvane {

Stream<bool> JoinAcceptNotification::WaitForAccept(std::string teamCode)
{
    const auto own = gv::Instance().CurrentUser.UserID();
    const auto has = [own](const std::vector<std::string>& ids) { return std::ranges::count(ids, own) > 0; };
    constexpr double betweenLooks = 2;  // seconds: the team stands and waits for him
    // The first look comes at once. A failed look has no reply and is filtered out, so it is never
    // taken for a no.
    return Interval(0, betweenLooks, Clock::Real)
        .FlatMap([teamCode](std::int64_t) {
            return InvitationHelper::AskQuietly(ServerAPI::GetAsObservable({.TeamCode = teamCode}));
        })
        .TakeWhile([](const auto&) { return !InvitationHelper::ChangedNonce(); })
        .Filter([has](const auto& reply) { return reply && !has(reply->Request); })
        .Map([has](const auto& reply) { return has(reply->Accept); })
        .First()
        .Timeout(Patience)
        .Catch<TimeoutException>([teamCode, has](const TimeoutException&) {  // he may have said yes since the last look
            return InvitationHelper::AskQuietly(ServerAPI::GetAsObservable({.TeamCode = teamCode}))
                .Map([has](const auto& reply) {
                    // In this last look an ID missing from Accept counts as silence, even if it
                    // has left Request too; only a yes is still accepted.
                    if (!reply || !has(reply->Accept)) throw TimeoutException("nobody has answered");
                    return true;
                });
        });
}

}
