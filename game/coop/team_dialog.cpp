/*
 * Offers the two ways into a team, a new one under a generated code or an existing one by its
 * code, as long as the matching status isn't a team's.
 */
#include "game/coop/team_dialog.h"

#include "game/coop/enter_team_code_dialog.h"
#include "game/data/team_code.h"

namespace Orvane {

void TeamDialog::OnStart()
{
    BindClose(CloseButton);
    Bind(IssueTeamCodeOpenButton, IsWithoutTeam(), MenuButtonType::Common,
         [this] { return _matching->CreateFriendSession(TeamCodeGenerator::Generate()); });
    Bind(JoinByCodeOpenButton, IsWithoutTeam(), MenuButtonType::Common, [this] { return EnterTeamCodeDialog->Open(); });
    // Comes last, so a derived dialog finds the shared buttons bound.
    OnFirstShown();
}

Stream<bool> TeamDialog::IsWithoutTeam() const
{
    return _matching->Status.Map([](Matching::MatchingStatus status) { return !Matching::IsTeamMatchStatus(status); });
}

}
