/*
 * Leads from the team dialog to the search for open teams and back. SearchTeams waits for the
 * search before it closes this dialog, and going back from there opens this one again. The
 * subscription for the way back is made in Initialize.
 */
#include "game/coop/invitation_dialog_simple.h"

#include "engine/ui/button.h"
#include "game/coop/enter_team_code_dialog.h"
#include "game/coop/invitation_dialog_lobby.h"

namespace Orvane {

FIELDS(InvitationDialogSimple, BASE(DialogBase), CloseButton, IssueTeamCodeOpenButton, JoinByCodeOpenButton,
       TeamSearchButton, EnterTeamCodeDialog, InvitationDialogLobby)

void InvitationDialogSimple::Initialize(const std::shared_ptr<Matching>& matching)
{
    TeamDialog::Initialize(matching);
    InvitationDialogLobby->OnBackClosed().FlatMap([this](Unit) { return Open(); }).Subscribe().AddTo(this);
}

void InvitationDialogSimple::OnFirstShown()
{
    Bind(TeamSearchButton, IsWithoutTeam(), MenuButtonType::Common, [this] { return SearchTeams(); });
}

Flow<Unit> InvitationDialogSimple::SearchTeams()
{
    co_await InvitationDialogLobby->Search();
    co_await Close(Cause::Complete);
}

}
