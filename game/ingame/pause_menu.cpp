/*
 * Runs the pause dialog, which opens on request or by itself when a lone player's game goes to the
 * background. Open chooses the text and whether giving up is possible by asking if the player is
 * alone, hosts the room or is a guest in it. Initialize has to come first, as the other steps use
 * its run without a check.
 */
#include "game/ingame/pause_menu.h"

#include "engine/app/engine.h"
#include "engine/net/room_client.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "game/run/run_coordinator.h"
#include "game/ui/message_box.h"

namespace Orvane {

FIELDS(PauseMenu, BASE(DialogBase), Message, GoOnButton, GiveUpButton)

void PauseMenu::OnStart()
{
    DialogBase::OnStart();
    Bind(GoOnButton, MenuButtonType::CloseWindow, [this] { GoOn(); });
    Bind(GiveUpButton, MenuButtonType::Common, [this] { return GiveUp(); });
}

void PauseMenu::Initialize(RunCoordinator& run)
{
    _run = &run;
    Engine::Current()
        .pauseChanged.IsTrue()
        .Filter([this](bool) { return IsAlone() && !Self().IsActive(); })
        .SwitchMap([this](bool) { return Open(); })
        .Subscribe()
        .AddTo(this);
}

bool PauseMenu::IsAlone() const
{
    const auto* room = _run->Netplay().Room();
    // No room, a room not yet joined and a room with one player all count as alone.
    return !room || !room->CurrentRoom() || room->CurrentRoom()->Players.size() == 1;
}

Stream<Unit> PauseMenu::Open()
{
    if (!_run->WasRunning.Value()) return ReturnUnit();
    const bool isAlone = IsAlone(), isBound = !isAlone && _run->Netplay().IsHost();
    // The same event pauses and resumes, so here and in GoOn IsPause is asked first; otherwise it
    // could do the opposite.
    if (isAlone && !_run->IsPause.Value()) _run->Events.PauseEvent.OnNext();
    GiveUpButton->SetInteractable(!isBound);
    Message->SetText(isAlone   ? "ひと息ついて、また走ろう。"
                     : isBound ? "みんなの案内役は、とちゅうで帰れません。"
                               : "みんなは、走りつづけています。");
    return DialogBase::Open();
}

void PauseMenu::GoOn()
{
    if (_run->IsPause.Value()) _run->Events.PauseEvent.OnNext();
    CloseAnimation(Cause::Close);
}

Flow<Unit> PauseMenu::GiveUp()
{
    co_await MessageBox::Consent("あきらめる", "ここまでの道のりは、のこりません。\nあきらめますか？");
    CloseAnimation(Cause::Complete);
    _run->Events.RetireGameEvent.OnNext();
}

}
