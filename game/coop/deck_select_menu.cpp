/*
 * Runs the screen on which a party is made ready for a quest. A change on the board leads to
 * UpdateUI, which redraws the friend's cell, the event button and the comparison of CP. The ways
 * home and back go through Saved, which saves before it moves on, while OK opens the confirmation
 * at once and saves behind it, with SoloMatching->CanStart shut meanwhile. Quest, party and
 * friend's character are read from gv whenever they are needed, so no copy here can grow stale.
 */
#include "game/coop/deck_select_menu.h"

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "game/characters/event_bonus.h"
#include "game/characters/party/party_board.h"
#include "game/characters/party/party_edit.h"
#include "game/characters/party/party_saving.h"
#include "game/coop/solo_matching.h"
#include "game/quest/view/quest_bg.h"
#include "game/quest/view/quest_confirm_dialog.h"
#include "game/session/session_manager.h"
#include "game/state/gv.h"
#include "game/ui/menu_transition_controller.h"
#include "game/ui/message_box.h"

namespace Orvane {

FIELDS(DeckSelectMenu, BackButton, HomeButton, OKButton, EventBonusButton, WalletInfomation, PlayButtonObject,
       PartyBoard, NeedCPText, SelfCPText, EnoughSign, AssistCell, QuestConfirmDialog, EventBonusDialog, PartyEdit,
       QuestBG, SoloMatching)

// ---- Its life

void DeckSelectMenu::OnCreate()
{
    BindButtons();
    PartyBoard->OnChange().Subscribe([this](Unit) { UpdateUI(); }).AddTo(this);
    // The home button inside PartyEdit takes the same way as the one of this menu, so the parties
    // are saved there too.
    PartyEdit->OnTappedHomeButton()
        .FlatMap([this](Unit) { return Saved(MenuTransitionController::Instance().Transition("Home")); })
        .Subscribe()
        .AddTo(this);
}

void DeckSelectMenu::OnEnable()
{
    // Read at each enabling, not once in OnCreate, because the mode may have changed while the
    // menu was hidden.
    const bool isSolo = !gv::Instance().IsTeamPlay;
    HomeButton->Self().SetActive(isSolo);
    WalletInfomation->SetActive(isSolo);
    PlayButtonObject->SetActive(isSolo);
    if (QuestBG) QuestBG->Show(gv::Instance().SelectedQuest);
    PartyBoard->UpdateUI();
}

void DeckSelectMenu::OnDisable()
{
    const auto& session = SessionManager::Instance().CurrentSession().Value();
    // Needs both a session and a local member in it; without either, as when no room was made,
    // nothing is handed over.
    if (session && session->LocalMember().HasValue()) session->LocalMember().Value()->AddPartyDataToCustomPropertires();
}

void DeckSelectMenu::BindButtons()
{
    const auto bind = [this](const Ref<Button>& button, MenuButtonType type, ButtonAction action) {
        // The five buttons below share the board's IsStill() as their condition. A new button
        // should be bound through this helper as well, or it would not depend on the board.
        Bind(button, PartyBoard->IsStill(), type, std::move(action));
    };
    bind(BackButton, MenuButtonType::Return,
         [this] { return Saved(MenuTransitionController::Instance().BackTransition()); });
    bind(HomeButton, MenuButtonType::Common,
         [this] { return Saved(MenuTransitionController::Instance().Transition("Home")); });
    bind(OKButton, MenuButtonType::Common, [this] { return OpenConfirmation(); });
    bind(AssistCell->CharacterButton, MenuButtonType::Common, [this] { return OpenAssistSelect(); });
    bind(EventBonusButton, MenuButtonType::Common, [this] { return EventBonusDialog->Open(); });
}

// ---- What it shows

void DeckSelectMenu::UpdateUI()
{
    // AssistCharacter() may be null, which leaves the cell free.
    AssistCell->UpdateUI(gv::Instance().AssistCharacter());
    EventBonusButton->Self().SetActive(EventBonus::IsShownNow());
    ShowPower();
}

void DeckSelectMenu::ShowPower()
{
    const auto& quest = gv::Instance().SelectedQuest;
    const int own = gv::Instance().CurrentParty().TotalCP();
    // Without a quest there is nothing to fall short of. An equal value is enough: for a need of
    // 12000, 12000 passes and 11999 takes the style "number-short".
    const bool isEnough = !quest || own >= quest->NeedCP;
    NeedCPText->SetText(quest ? FormatNumber(quest->NeedCP, "N0") : "");
    SelfCPText->SetText(FormatNumber(own, "N0"));
    SelfCPText->SetStyle(isEnough ? "title" : "number-short");
    EnoughSign->SetActive(isEnough);
}

// ---- On the way out

// What is next happens when the parties are saved. If that fails, the player stays, and so do his changes.
Stream<Unit> DeckSelectMenu::Saved(Stream<Unit> next)
{
    // Last() waits for the end of the saving, so next follows once, however many values come
    // before. The caller builds next before the saving starts, so it must be a stream that does
    // nothing until it is subscribed.
    return SaveParties().Last().FlatMap([next](Unit) { return next; });
}

Stream<Unit> DeckSelectMenu::OpenConfirmation()
{
    const auto& state = gv::Instance();
    if (!state.SelectedQuest) return MessageBox::Error("クエストを選択してください", "エラー");
    // Started before the dialog is opened, so that CanStart is already false when the player can
    // first confirm.
    SaveBeforeStart().Subscribe().AddTo(this);
    return QuestConfirmDialog->Open(state.SelectedQuest, state.StaminaView.Token(), state.AssistCharacter() != nullptr);
}

Flow<Unit> DeckSelectMenu::SaveBeforeStart()
{
    SoloMatching->CanStart.Set(false);
    // If this throws, the line below is not reached and CanStart stays false: nobody starts with
    // parties the server does not have. Pressing OK again makes a new attempt.
    co_await SaveParties().Last();
    SoloMatching->CanStart.Set(true);
}

Stream<Unit> DeckSelectMenu::OpenAssistSelect()
{
    if (!gv::Instance().SelectedQuest) return MessageBox::Error("クエストを選択してください", "エラー");
    // This way does not save; the changes wait in gv until the player comes back.
    return MenuTransitionController::Instance().Open("AssistSelect");
}

}
