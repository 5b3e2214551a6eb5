/*
 * Shows on the home screen who asks to join the player's team and who invites him to another.
 * OnUpdate polls both notifications and opens one panel at a time, requests first. A panel goes
 * from Hidden through Showing, Shown and Hidding back to Hidden, and these states decide what may
 * happen next. An answer goes to the server, then the panel closes; a yes to an invitation also
 * leads into the other team's session.
 */
#include "game/home/home_invitation.h"

#include "engine/rx/combine.h"
#include "engine/rx/time.h"
#include "engine/ui/button.h"
#include "framework/rx/observable.h"
#include "game/coop/invitation/join_request_notification.h"
#include "game/coop/matching.h"
#include "game/data/helpers/animations.h"
#include "game/server/ask_server.h"
#include "game/server/backend_api.h"
#include "game/server/server_api.h"
#include "game/state/gv.h"
#include "game/ui/message_box.h"

namespace Orvane {

FIELDS(HomeInvitation, PartyInvitationDialog, PartyHostName, AcceptParty, RejectParty, FriendInvitationDialog,
       FriendName, AcceptFriend, RejectFriend)

// ---- Its life

void HomeInvitation::OnStart()
{
    _request = {PartyInvitationDialog, PartyHostName, Request_Animation_Enter, Request_Animation_Exit};
    _invitation = {FriendInvitationDialog, FriendName, Invitation_Animation_Enter, Invitation_Animation_Exit};
    Bind(AcceptParty, MenuButtonType::Ok, [this] { return AnswerRequest(true); });
    Bind(RejectParty, MenuButtonType::Cancel, [this] { return AnswerRequest(false); });
    Bind(AcceptFriend, MenuButtonType::Ok, [this] { return AnswerInvitation(true); });
    Bind(RejectFriend, MenuButtonType::Cancel, [this] { return AnswerInvitation(false); });
    // Both notifications run just as long as this part lives; OnDestroy turns them off.
    InviteNotification::Instance().SetEnable(true);
    JoinRequestNotification::Instance().SetEnable(true);
}

void HomeInvitation::OnUpdate()
{
    // During an answer the panel must stay, because the answer closes it itself.
    if (!_isAnswering) TakeBack();
    // The wait for both to be hidden also protects the stored ids, which the next TryGetRequester
    // may overwrite while a panel still needs them.
    if (_request.Status != DialogStatus::Hidden || _invitation.Status != DialogStatus::Hidden) return;
    if (!TryShowReqeust()) TryShowInvite();
}

void HomeInvitation::OnDestroy()
{
    InviteNotification::Instance().SetEnable(false);
    JoinRequestNotification::Instance().SetEnable(false);
}

// ---- Who is shown

namespace {

bool IsInTeam(const std::string& playerID)
{
    // Without a session nobody counts as a team member.
    const auto& session = SessionManager::Instance().CurrentSession().Value();
    return session && session->Has(playerID);
}

bool LeadsTeam()
{
    const auto& session = SessionManager::Instance().CurrentSession().Value();
    return session && session->IsTeamSession() && session->IsHost().Value();
}

}

// Withdraws panels that no longer hold. A panel still opening is left alone until it is Shown. An
// invitation goes for one of two reasons: its sender is already in the team, or a join request is
// waiting and takes its place. In the second case it is handed back first, to be shown again
// later.
void HomeInvitation::TakeBack()
{
    const auto& requests = JoinRequestNotification::Instance();
    if (_request.Status == DialogStatus::Shown && !requests.StillAsks(_requestInvitationUserID)) {
        Close(&HomeInvitation::_request).Subscribe().AddTo(this);  // he has given up
    }
    if (_invitation.Status != DialogStatus::Shown) return;
    const bool isOver = IsInTeam(_inviteInvitationTeamCode.BackendID);  // who has called has come himself
    if (!isOver && !requests.HasRequester()) return;
    if (!isOver) InviteNotification::Instance().ShowAgain(_inviteInvitationTeamCode.TeamCode);
    Close(&HomeInvitation::_invitation).Subscribe().AddTo(this);
}

bool HomeInvitation::TryShowReqeust()
{
    if (!JoinRequestNotification::Instance().TryGetRequester(_requestInvitationUserID)) return false;
    Open(&HomeInvitation::_request, _requestInvitationUserID).Subscribe().AddTo(this);
    return true;
}

bool HomeInvitation::TryShowInvite()
{
    if (!InviteNotification::Instance().TryGetRequester(_inviteInvitationTeamCode)) return false;
    // The sender may have joined before his invitation came up, and then there is nothing left to
    // answer.
    if (IsInTeam(_inviteInvitationTeamCode.BackendID)) return false;
    Open(&HomeInvitation::_invitation, _inviteInvitationTeamCode.BackendID).Subscribe().AddTo(this);
    return true;
}

Flow<Unit> HomeInvitation::ShowName(Ref<Label> name, std::string playerID)
{
    // Emptied first, so that the name of the previous player does not stand there while the new
    // one loads.
    name->SetText("");
    const auto found =
        co_await HandleExceptionNext(BackendRethrow(BackendAPI::GetPlayerProfile({playerID, {.DisplayName = true}})));
    name->SetText(found.PlayerProfile.DisplayName);
}

// The panel comes at once, and the name into it.
Flow<Unit> HomeInvitation::Open(Panel HomeInvitation::* which, std::string playerID)
{
    auto& panel = this->*which;
    // Runs beside the animation, and a failure is swallowed: the panel then works without a name.
    ShowName(panel.Name, playerID).Subscribe({}, [](const std::exception_ptr&) {}).AddTo(this);
    // Set before the first wait, so that the next OnUpdate finds the panel taken and opens no
    // other.
    panel.Status = DialogStatus::Showing;
    panel.Dialog->Self().SetActive(true);
    co_await EtcHelper::PlayOneShotByNormalizedTime(panel.Dialog, panel.Enter, 0, 0, 1);
    panel.Status = DialogStatus::Shown;
}

Flow<Unit> HomeInvitation::Close(Panel HomeInvitation::* which)
{
    auto& panel = this->*which;
    // No longer Shown from here on, so TakeBack cannot start closing it a second time.
    panel.Status = DialogStatus::Hidding;
    co_await EtcHelper::PlayOneShot(panel.Dialog, panel.Exit, 0, true);
    panel.Status = DialogStatus::Hidden;
}

// ---- What the player answers. Whatever fails has been told, and the panel goes.

Flow<Unit> HomeInvitation::AnswerRequest(bool isAccepted)
{
    _isAnswering = true;
    const auto& state = gv::Instance();
    // The request is put together before the wait and copied into the call, so later changes to
    // the shared state do not reach it.
    const Server::AcceptRequest request{state.TeamCode(), _requestInvitationUserID, state.HostInviteKey};
    try {
        co_await AskServer([request, isAccepted]() -> Stream<Unit> {
            return isAccepted ? ServerAPI::AcceptAsObservable(request).ToUnit()
                              : ServerAPI::RejectAsObservable(request).ToUnit();
        });
        const auto& name = PartyHostName->Text();
        // Reached only if the server has agreed, as a failure jumps to the catch. The name may
        // still be missing, so a substitute is used.
        if (isAccepted) _matching->Expect(_requestInvitationUserID, name.empty() ? "だれか" : name);
    } catch (const std::exception&) {
    }
    co_await Close(&HomeInvitation::_request);
    // Falls only after the panel is closed, or TakeBack could interfere with the closing.
    _isAnswering = false;
    JoinRequestNotification::Instance().RejectHistory(_requestInvitationUserID);  // who still waits is shown once more
}

Flow<Unit> HomeInvitation::AnswerInvitation(bool isAccepted)
{
    _isAnswering = true;
    try {
        const auto teamCode = _inviteInvitationTeamCode.TeamCode;
        // A yes is not enough: if MayFollow says no, the sender gets a denial just as if the
        // player had refused.
        const bool isFollowing = isAccepted && co_await MayFollow();
        co_await AskServer([teamCode, isFollowing] {
            auto& invitations = InviteNotification::Instance();
            return isFollowing ? invitations.Accept(teamCode) : invitations.Denial(teamCode);
        });
        // The move begins only after the server has taken the acceptance.
        if (isFollowing) co_await HandleExceptionNext(Stream<Unit>(JoinSession()));
    } catch (const std::exception&) {
    }
    co_await Close(&HomeInvitation::_invitation);
    _isAnswering = false;
}

// Those who stand in his team would lose it.
Flow<bool> HomeInvitation::MayFollow()
{
    if (IsInTeam(_inviteInvitationTeamCode.BackendID)) co_return false;  // he has come himself in this moment
    // Only the leader of a team of two or more is asked; a leader with a count of 1, or someone
    // who leads no team, goes at once.
    if (!LeadsTeam() || _matching->TeamMatchMemberCount().Value() < 2) co_return true;
    co_return co_await MessageBox::Choice("確認", "むかうと、いまのチームは解散します。よろしいですか？") ==
        MessageBox::Reason::Yes;
}

Flow<Unit> HomeInvitation::JoinSession()
{
    const auto session = SessionManager::Instance().CurrentSession().Value();
    const auto teamCode = _inviteInvitationTeamCode.TeamCode;
    // Without a session the player joins directly. If he is already in the one named, he gets an
    // error. Otherwise he moves, unless the sender arrives first.
    if (!session) co_return co_await _matching->JoinFriendSession(teamCode);
    if (session->Name() == teamCode) {
        co_return co_await MessageBox::Error(ErrorMessages::Get(26007).Message, "エラー");
    }
    if (co_await OrvaneLoading::OrvaneWaitForCompleted([this] { return HasCome(); })) co_return;
    co_await _matching->MoveToFriendSession(teamCode);
}

// Of two who call each other and both say yes, one sets out and the other stays.
Flow<bool> HomeInvitation::HasCome()
{
    constexpr double longestWay = 2;  // seconds
    const auto caller = _inviteInvitationTeamCode.BackendID;
    // Comparing the ids gives the two sides opposite roles. Between "A1" and "B2", A1 is the
    // smaller and sets out at once, while B2 waits for him. Someone who leads no team does not
    // wait either.
    if (!LeadsTeam() || gv::Instance().CurrentUser.UserID() < caller) co_return false;
    const auto hasCome = Observable::WaitForTrue([caller] { return IsInTeam(caller); });
    // If the other has not come after two seconds the answer is false, and the player sets out
    // himself after all.
    co_return co_await Race<bool>({hasCome.To(true), Timer(longestWay, Clock::Real).To(false)});
}

}
