#include "game/coop/team_dialog.h"

#include "game/coop/enter_team_code_dialog.h"
#include "game/data/team_code.h"

namespace Orvane {

void TeamDialog::OnStart()
{
    BindClose(CloseButton);
    Bind(IssueTeamCodeOpenButton, IsWithoutTeam(), MenuButtonType::Common, [this] {
        return _matching->CreateFriendSession(TeamCodeGenerator::Generate()).FlatMap([this](Unit) {
            return Close(Cause::Complete);
        });
    });
    Bind(JoinByCodeOpenButton, IsWithoutTeam(), MenuButtonType::Common, [this] { return EnterTeamCodeDialog->Open(); });
    EnterTeamCodeDialog->OnJoined()
        .Filter([this](Unit) { return Self().IsActive(); })
        .FlatMap([this](Unit) { return Close(Cause::Complete); })
        .Subscribe()
        .AddTo(this);
    OnFirstShown();
}

Stream<bool> TeamDialog::IsWithoutTeam() const
{
    return _matching->Status.Map([](Matching::MatchingStatus status) { return !Matching::IsTeamMatchStatus(status); });
}

}
