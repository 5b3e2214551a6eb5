#pragma once

#include "game/coop/team_dialog.h"

namespace Orvane {

class InvitationDialogLobby;

// The ways into a team: a new one, one whose code the player knows, or one that anybody may join.
class InvitationDialogSimple : public TeamDialog {
public:
    void Initialize(const std::shared_ptr<Matching>& matching);  // from then on it opens behind the search

protected:
    void OnFirstShown() override;

private:
    Flow<Unit> SearchTeams();

    Ref<Button> TeamSearchButton;
    Ref<Orvane::InvitationDialogLobby> InvitationDialogLobby;
};

}
