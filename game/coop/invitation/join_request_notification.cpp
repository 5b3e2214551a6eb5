/*
 * Gathers the IDs of those who ask to join the watched team. SetObserveTeam names the team and
 * SetEnable says whether to look, in either order, as each remembers its part for the other.
 */
#include "game/coop/invitation/join_request_notification.h"

#include "engine/app/engine.h"
#include "game/coop/invitation/invitation_helper.h"
#include "game/server/server_api.h"
#include "game/session/session_manager.h"

namespace Orvane {

JoinRequestNotification& JoinRequestNotification::Instance() { return Own<JoinRequestNotification>(); }

void JoinRequestNotification::SetObserveTeam(const std::string& teamCode)
{
    _teamCode = teamCode;
    // Requests to an earlier team must not be shown for this one.
    _requests.Clear();
    // Storing the new subscription drops the one for the team before. _isEnabled is left alone at
    // the end of the session, so the next team is watched without another SetEnable.
    _end = SessionManager::Instance()
               .CurrentSession()
               .First([](const SessionPtr& session) { return !session; })
               .Subscribe([this](const SessionPtr&) {
                   _teamCode.clear();
                   _requests.Clear();
                   _polling.SetEnable(false);
               });
    _polling.SetEnable(_isEnabled);
}

void JoinRequestNotification::SetEnable(bool isEnabled)
{
    _isEnabled = isEnabled;
    _polling.SetEnable(isEnabled && !_teamCode.empty());
}

bool JoinRequestNotification::TryGetRequester(std::string& requesterID) { return _requests.TryTake(requesterID); }

Stream<Unit> JoinRequestNotification::Ask()
{
    if (InvitationHelper::ChangedNonce()) return {};
    return InvitationHelper::AskQuietly(ServerAPI::GetAsObservable({.TeamCode = _teamCode}))
        .Map([this](const auto& reply) {
            // After a failed question the known requests stay.
            if (reply) _requests.Renew(reply->Request);
        });
}

}
