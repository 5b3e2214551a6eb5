/*
 * Runs the screen on which a character's growth panels are looked at and released, singly or in
 * bulk. Both release dialogs report the panel IDs through OnRelease, which leads to ShowRelease:
 * it takes the fresh character from gv, updates the board, status and progress, starts the
 * celebration and then tells the listeners. _character is the state that was last shown, so the
 * old evolution can still be compared with the new one.
 */
#include "game/characters/growth/character_grow_window.h"

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "framework/rx/alarm.h"
#include "game/characters/growth/awakening_dialog.h"
#include "game/characters/growth/growth_board.h"
#include "game/characters/growth/growth_release_dialogs.h"
#include "game/characters/growth/growth_views.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"
#include "game/ui/item_list.h"
#include "game/ui/tips_ui.h"

namespace Orvane {

FIELDS(CharacterGrowWindow, BackButton, HomeButton, BulkReleaseButton, ItemList, PanelDetailDialog,
       BulkReleaseConfirmDialog, ItemListDialog, AwakeningDialog, Board, CharacterView, ProgressView, Runner)

void CharacterGrowWindow::OnCreate()
{
    ExclusiveButtonBlockUI::OnCreate();
    Bind(BackButton, MenuButtonType::Return, [this] {
        Close();
        _backEvent.OnNext();
    });
    Bind(HomeButton, MenuButtonType::Common, [this] {
        Close();
        _homeEvent.OnNext();
    });
    // The data is built at the click, so it reflects what earlier releases have done to the board.
    Bind(BulkReleaseButton, MenuButtonType::Common,
         [this] { return BulkReleaseConfirmDialog->Open(GrowthBulkReleaseData(Board->GrowthData())); });
    Bind(ItemList, MenuButtonType::Common, [this] { return ItemListDialog->Open(); });
    Board->OnClickPanel()
        .Filter([this](const std::string&) { return ButtonBlock().Block.Value(); })
        .Subscribe([this](const std::string& id) { OpenPanel(id); })
        .AddTo(this);
    const auto release = [this](const std::vector<std::string>& ids) { ShowRelease(ids); };
    PanelDetailDialog->OnRelease().Subscribe(release).AddTo(this);
    BulkReleaseConfirmDialog->OnRelease().Subscribe(release).AddTo(this);
}

Stream<Unit> CharacterGrowWindow::Open(const std::string& characterID)
{
    // Nothing happens until the stream is subscribed to.
    return Defer([this, characterID] {
        SetActive(true);
        SetCharacter(characterID);
        TipsUI::ShowTipsAtFirstVisit(Models::TipsSceneID::CharacterSkill).Subscribe().AddTo(this);
        return ReturnUnit();
    });
}

void CharacterGrowWindow::Close()
{
    // Ends a celebration that is still waiting on its timer; otherwise it could go on to open the
    // awakening dialog after the window has closed.
    _celebration.Clear();
    SetActive(false);
}

void CharacterGrowWindow::SetCharacter(const std::string& characterID)
{
    const auto before = std::exchange(_character, gv::Instance().GetUserCharacter(characterID));
    Board->SetBoard(GrowthBoradData::Of(characterID));
    // The board goes back to its starting position for the first or another character. Setting the
    // same one again leaves the player where he was.
    if (!before || before->ID != characterID) Board->PositionInit();
    ShowProgress();
    CharacterView->InitCharacter(_character);
    Runner->SetFigure(characterID);
    Runner->Play("idle");
}

// Coral calls only for what can still be done.
void CharacterGrowWindow::ShowProgress()
{
    ProgressView->UpdateView(_character->ID);
    BulkReleaseButton->Get<Image>()->SetStyle(ProgressView->IsComplete() ? "button-quiet" : "button-main");
}

void CharacterGrowWindow::OpenPanel(const std::string& panelID)
{
    SoundPlayer::Instance().PlaySFX("se_menu_tap_common");
    PanelDetailDialog->SetData(*Board->GrowthData().Find(panelID));
    PanelDetailDialog->Open().Subscribe().AddTo(this);
}

void CharacterGrowWindow::ShowRelease(const std::vector<std::string>& panelIDs)
{
    // gv must hold the state after the release by now. The exchange keeps the previous one for
    // comparing the evolutions below.
    const auto before = std::exchange(_character, gv::Instance().GetUserCharacter(_character->ID));
    Board->ReleasePanels(panelIDs, GrowthBoradData::Of(_character->ID));
    CharacterView->UpdateStatus(_character);
    ShowProgress();
    // Two quick releases would otherwise overlap, and the first one's timer would set the figure
    // to idle in the middle of the second cheer.
    _celebration.Clear();
    // Tied to _celebration and not to the window, so that Close and the next release can stop it.
    Celebrate(_character->Evolution > before->Evolution).Subscribe().AddTo(_celebration);
    _updated.OnNext(_character->ID);
}

Flow<Unit> CharacterGrowWindow::Celebrate(bool hasAwakened)
{
    Runner->Play("win");
    co_await Alarm::Timer(1.2);
    Runner->Play("idle");
    if (hasAwakened) co_await AwakeningDialog->Open(*_character);
}

}
