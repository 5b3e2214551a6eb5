#include "game/home/home_invitation.h"

#include "engine/ui/button.h"
#include "game/coop/invitation/join_request_notification.h"
#include "game/coop/matching.h"
#include "game/data/gv.h"
#include "game/data/helpers/animations.h"
#include "game/server/ask_server.h"
#include "game/server/backend_api.h"
#include "game/server/server_api.h"
#include "game/ui/message_box.h"

namespace Orvane {

FIELDS(HomeInvitation, PartyInvitationDialog, PartyHostName, AcceptParty, RejectParty, FriendInvitationDialog,
       FriendName, AcceptFriend, RejectFriend)

// ---- Its life

void HomeInvitation::OnStart()
{
    Bind(AcceptParty, MenuButtonType::Ok, [this] { return AnswerRequest(true); });
    Bind(RejectParty, MenuButtonType::Cancel, [this] { return AnswerRequest(false); });
    Bind(AcceptFriend, MenuButtonType::Ok, [this] { return AnswerInvitation(true); });
    Bind(RejectFriend, MenuButtonType::Cancel, [this] { return AnswerInvitation(false); });
    InviteNotification::Instance().SetEnable(true);
    JoinRequestNotification::Instance().SetEnable(true);
}

void HomeInvitation::OnUpdate()
{
    if (_requestDialogStatus != DialogStatus::Hidden || _inviteDialogStatus != DialogStatus::Hidden) return;
    if (!TryShowReqeust()) TryShowInvite();
}

void HomeInvitation::OnDestroy()
{
    InviteNotification::Instance().SetEnable(false);
    JoinRequestNotification::Instance().SetEnable(false);
}

// ---- Who is shown

bool HomeInvitation::TryShowReqeust()
{
    if (!JoinRequestNotification::Instance().TryGetRequester(_requestInvitationUserID)) return false;
    OpenPartyInvitationContent(_requestInvitationUserID).Subscribe().AddTo(this);
    return true;
}

bool HomeInvitation::TryShowInvite()
{
    if (!InviteNotification::Instance().TryGetRequester(_inviteInvitationTeamCode)) return false;
    OpenFriendInvitationContent(_inviteInvitationTeamCode.BackendID).Subscribe().AddTo(this);
    return true;
}

// The panel comes at once, and the name into it.
Flow<Unit> HomeInvitation::Show(Ref<Label> name, std::string playerID)
{
    name->SetText("");
    const auto found =
        co_await HandleExceptionNext(BackendRethrow(BackendAPI::GetPlayerProfile({playerID, {.DisplayName = true}})));
    name->SetText(found.PlayerProfile.DisplayName);
}

Flow<Unit> HomeInvitation::OpenPartyInvitationContent(std::string playerID)
{
    Show(PartyHostName, playerID).Subscribe({}, [](const std::exception_ptr&) {}).AddTo(this);
    _requestDialogStatus = DialogStatus::Showing;
    PartyInvitationDialog->Self().SetActive(true);
    co_await EtcHelper::PlayOneShotByNormalizedTime(PartyInvitationDialog, Request_Animation_Enter, 0, 0, 1);
    _requestDialogStatus = DialogStatus::Shown;
}

Flow<Unit> HomeInvitation::OpenFriendInvitationContent(std::string playerID)
{
    Show(FriendName, playerID).Subscribe({}, [](const std::exception_ptr&) {}).AddTo(this);
    _inviteDialogStatus = DialogStatus::Showing;
    FriendInvitationDialog->Self().SetActive(true);
    co_await EtcHelper::PlayOneShotByNormalizedTime(FriendInvitationDialog, Invitation_Animation_Enter, 0, 0, 1);
    _inviteDialogStatus = DialogStatus::Shown;
}

// Whose request the server still lists is shown once more.
Flow<Unit> HomeInvitation::ClosePartyInvitationContent()
{
    _requestDialogStatus = DialogStatus::Hidding;
    co_await EtcHelper::PlayOneShot(PartyInvitationDialog, Request_Animation_Exit, 0, true);
    JoinRequestNotification::Instance().RejectHistory(_requestInvitationUserID);
    _requestDialogStatus = DialogStatus::Hidden;
}

Flow<Unit> HomeInvitation::CloseFriendInvitationContent()
{
    _inviteDialogStatus = DialogStatus::Hidding;
    co_await EtcHelper::PlayOneShot(FriendInvitationDialog, Invitation_Animation_Exit, 0, true);
    _inviteDialogStatus = DialogStatus::Hidden;
}

// ---- What the player answers. Whatever fails has been told, and the panel goes.

Flow<Unit> HomeInvitation::AnswerRequest(bool isAccepted)
{
    const auto& state = gv::Instance();
    const Server::AcceptRequest request{state.TeamCode(), _requestInvitationUserID, state.HostInviteKey};
    try {
        co_await AskServer([request, isAccepted]() -> Stream<Unit> {
            return isAccepted ? ServerAPI::AcceptAsObservable(request).ToUnit()
                              : ServerAPI::RejectAsObservable(request).ToUnit();
        });
    } catch (const std::exception&) {
    }
    co_await ClosePartyInvitationContent();
}

Flow<Unit> HomeInvitation::AnswerInvitation(bool isAccepted)
{
    try {
        const auto teamCode = _inviteInvitationTeamCode.TeamCode;
        co_await AskServer([teamCode] { return InviteNotification::Instance().Accept(teamCode); });
        if (isAccepted) co_await HandleExceptionNext(Stream<Unit>(JoinSession()));
    } catch (const std::exception&) {
    }
    co_await CloseFriendInvitationContent();
}

Flow<Unit> HomeInvitation::JoinSession()
{
    const auto session = SessionManager::Instance().CurrentSession().Value();
    const auto teamCode = _inviteInvitationTeamCode.TeamCode;
    if (session && session->Name() == teamCode) {
        co_return co_await MessageBox::Error(ErrorMessages::Get(26007).Message, "エラー");
    }
    if (session) co_await _matching->LeaveFriendSession();
    co_await _matching->JoinFriendSession(teamCode);
}

}
