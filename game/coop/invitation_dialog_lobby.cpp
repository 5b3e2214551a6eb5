/*
 * Shows the open teams of the lobby and keeps the list fresh while the dialog is open. Search
 * enters the lobby, asks for a first list and then opens; from there each update goes to Show, and
 * a timer asks for the next list. Show rebuilds the cells if the text made of the rooms differs
 * from the last one. The update and the timer hang on _whileOpen, so both end with Close.
 */
#include "game/coop/invitation_dialog_lobby.h"

#include <algorithm>

#include "engine/rx/time.h"
#include "engine/ui/button.h"
#include "framework/assets/template_factory.h"
#include "game/coop/enter_team_code_dialog.h"
#include "game/coop/room_cell.h"
#include "game/server/error_handler.h"
#include "game/ui/tips_ui.h"

namespace Orvane {

FIELDS(InvitationDialogLobby, BASE(DialogBase), CloseButton, BackButton, IssueTeamCodeOpenButton, JoinByCodeOpenButton,
       EnterTeamCodeDialog, Contents, OriginalRoomCellObject, EmptyObject)

namespace {

constexpr std::size_t mostRooms = 50;
constexpr double freshness = 5;  // seconds for which a list is good

// While the line is lost the list stands as it is.
std::optional<Stream<bool>> Nothing(const std::exception_ptr&) { return Empty<bool>(); }

// A fingerprint of what counts as a change: a room R with quest Q, a total of 900 and players Ann
// and Bo gives "R Q 900 Ann Bo" and a line end. Another order of the rooms counts as a change too.
std::string TextOf(const std::vector<RoomInformation>& rooms)
{
    std::string text;
    for (const auto& room : rooms) {
        text += room.RoomName + " " + room.QuestID + " " + std::to_string(room.Team.TotalCP());
        for (const auto& player : room.Team.PlayerInformations) text += " " + player.PlayerName;
        text += "\n";
    }
    return text;
}

}

void InvitationDialogLobby::OnFirstShown()
{
    Bind(BackButton, MenuButtonType::Return, [this] {
        _backClosed.OnNext();
        return Close(Cause::Close);
    });
}

Flow<Unit> InvitationDialogLobby::Search()
{
    co_await HandleExceptionComplete(CurrentMatching()->JoinLobby());
    SessionManager::Instance().GetCustomRoomList();
    co_await Open();
}

Stream<Unit> InvitationDialogLobby::Open()
{
    return Defer([this] {
        _whileOpen.Clear();
        _shown.clear();
        Show({});
        const auto& lobby = SessionManager::Instance().Lobby();
        lobby->OnUpdated().Subscribe([this](const auto& rooms) { Show(rooms); }).AddTo(_whileOpen);
        // The first tick comes after five seconds, as Search has asked just before. SwitchMap
        // drops a connection attempt that is still running at the next tick.
        Interval(freshness, freshness, Clock::Real)
            .SwitchMap([](std::int64_t) { return SessionManager::Instance().TryConnect().CatchAll(&Nothing); })
            .Subscribe([](bool) { SessionManager::Instance().GetCustomRoomList(); })
            .AddTo(_whileOpen);
        TipsUI::ShowTipsAtFirstVisit(Models::TipsSceneID::MultiMatchingDialog).Subscribe().AddTo(this);
        return DialogBase::Open();
    });
}

Stream<Unit> InvitationDialogLobby::Close(Cause cause)
{
    _whileOpen.Clear();
    return DialogBase::Close(cause);
}

void InvitationDialogLobby::Show(const std::vector<RoomInformation>& rooms)
{
    const auto text = TextOf(rooms);
    // An empty text is let through even if it was empty before, so that Open can clear the cells
    // and EmptyObject gets its state.
    if (!text.empty() && text == _shown) return;
    _shown = text;
    for (const auto& cell : Contents->ChildList()) cell->Destroy();
    std::size_t shown = 0;
    for (const auto& room : rooms) {
        // Rooms without a quest use up none of the fifty places.
        if (room.QuestID.empty() || shown == mostRooms) continue;
        ++shown;
        const auto cell = TemplateFactory::Clone<RoomCell>(*OriginalRoomCellObject, {.parent = Contents.Get()});
        cell->Initialize(ButtonBlock(), room, CurrentMatching());
    }
    EmptyObject->SetActive(shown == 0);
}

}
