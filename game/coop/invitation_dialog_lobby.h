#pragma once

#include "game/coop/team_dialog.h"
#include "game/session/session_lobby.h"

namespace Orvane {

// The teams that anybody may join, as long as there is room.
class InvitationDialogLobby : public TeamDialog {
public:
    Flow<Unit> Search();           // goes into the lobby and opens
    Stream<Unit> Open() override;  // in the lobby
    Stream<Unit> Close(Cause cause) override;
    Stream<Unit> OnBackClosed() const { return _backClosed; }

protected:
    void OnFirstShown() override;

private:
    void Show(const std::vector<RoomInformation>& rooms);

    Ref<Button> BackButton;
    Ref<Entity> Contents;
    Ref<Entity> OriginalRoomCellObject;
    Ref<Entity> EmptyObject;
    std::string _shown;  // which teams, to leave their buttons alone while nothing changes
    Subject<Unit> _backClosed;
    Life _whileOpen;
};

}
