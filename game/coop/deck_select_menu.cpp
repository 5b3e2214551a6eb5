#include "game/coop/deck_select_menu.h"

#include "engine/core/text.h"
#include "engine/input/input.h"
#include "engine/ui/button.h"
#include "engine/ui/rectangle.h"
#include "framework/rx/observable.h"
#include "game/characters/event_bonus.h"
#include "game/coop/party_edit.h"
#include "game/coop/party_saving.h"
#include "game/coop/session_manager.h"
#include "game/coop/solo_matching.h"
#include "game/data/gv.h"
#include "game/quest/view/quest_bg.h"
#include "game/quest/view/quest_confirm_dialog.h"
#include "game/sound/sound_player.h"
#include "game/ui/menu_transition_controller.h"
#include "game/ui/message_box.h"
#include "game/ui/tab.h"

namespace Orvane {

FIELDS(DeckSelectMenu, BackButton, HomeButton, OKButton, EventBonusButton, WalletInfomation, PlayButtonObject,
       SelectPartyButtons, PartyMemberNodes, MovePartyMemberNode, NeedCPText, SelfCPText, PowerView, EnoughSign,
       AssistCell, PartyWindow, QuestConfirmDialog, EventBonusDialog, PartyEdit, QuestBG, SoloMatching)

namespace {

using GameConfig::PartyMemberPosition;

// The leader stands in the middle.
constexpr PartyMemberPosition positions[] = {PartyMemberPosition::Assist1, PartyMemberPosition::Main,
                                             PartyMemberPosition::Assist2};
constexpr std::size_t leaderCell = 1;

}

// ---- Its life

void DeckSelectMenu::OnCreate()
{
    BindButtons();
    BindCells();
    BindPartyEdit();
}

void DeckSelectMenu::OnEnable()
{
    const bool isSolo = !gv::Instance().IsTeamPlay;
    HomeButton->Self().SetActive(isSolo);
    WalletInfomation->SetActive(isSolo);
    PlayButtonObject->SetActive(isSolo);
    if (QuestBG) QuestBG->Show(gv::Instance().SelectedQuest);
    UpdateUI();
}

void DeckSelectMenu::OnDisable()
{
    const auto& session = SessionManager::Instance().CurrentSession().Value();
    if (session && session->LocalMember().HasValue()) session->LocalMember().Value()->AddPartyDataToCustomPropertires();
}

void DeckSelectMenu::BindButtons()
{
    const auto isFree = _currentEditStatus.Map([](EditStatus status) { return status != EditStatus::Moving; });
    const auto bind = [&](const Ref<Button>& button, MenuButtonType type, ButtonAction action) {
        Bind(button, isFree, type, std::move(action));
    };
    bind(BackButton, MenuButtonType::Return,
         [this] { return Saved(MenuTransitionController::Instance().BackTransition()); });
    bind(HomeButton, MenuButtonType::Common,
         [this] { return Saved(MenuTransitionController::Instance().Transition("Home")); });
    bind(OKButton, MenuButtonType::Common, [this] { return OpenConfirmation(); });
    bind(AssistCell->CharacterButton, MenuButtonType::Common, [this] { return OpenAssistSelect(); });
    bind(EventBonusButton, MenuButtonType::Common, [this] { return EventBonusDialog->Open(); });
    for (std::size_t i = 0; i < SelectPartyButtons.size(); ++i) {
        SelectPartyButtons[i]->Initialize(static_cast<int>(i));
        SelectPartyButtons[i]->SubscribeClickButton(ButtonBlock(), MenuButtonType::Tab);
        SelectPartyButtons[i]
            ->OnTap()
            .Subscribe([this](int index) {
                gv::Instance().SelectPartyIndex = index;
                UpdateUI();
            })
            .AddTo(this);
    }
}

void DeckSelectMenu::BindCells()
{
    const auto isFree = _currentEditStatus.Map([](EditStatus status) { return status != EditStatus::Moving; });
    MovePartyMemberNode->SetActive(false);
    for (std::size_t i = 0; i < PartyMemberNodes.size(); ++i) {
        const auto& cell = PartyMemberNodes[i];
        cell->Initialize(isFree);
        cell->OnClickEvent().Subscribe([this, i](Unit) { OpenCharacterUIEdit(i); }).AddTo(this);
        cell->OnHold()
            .Filter([this](Unit) { return _currentEditStatus.Value() == EditStatus::Editing; })
            .FlatMap([this, i](Unit) { return ChangeCharacter(i); })
            .Subscribe()
            .AddTo(this);
    }
}

void DeckSelectMenu::BindPartyEdit()
{
    PartyEdit->BackEvent()
        .Subscribe([this](Unit) {
            PartyWindow->SetActive(true);
            UpdateUI();
        })
        .AddTo(this);
    PartyEdit->OnTappedHomeButton()
        .FlatMap([this](Unit) { return Saved(MenuTransitionController::Instance().Transition("Home")); })
        .Subscribe()
        .AddTo(this);
}

// ---- What it shows

void DeckSelectMenu::UpdateUI()
{
    const auto& state = gv::Instance();
    const auto& party = state.CurrentParty();
    PartyMemberNodes[0]->UpdateUI(party.AssistCharacter01());
    PartyMemberNodes[1]->UpdateUI(party.LeaderCharacter());
    PartyMemberNodes[2]->UpdateUI(party.AssistCharacter02());
    for (std::size_t i = 0; i < SelectPartyButtons.size(); ++i) {
        const bool isThere = i < state.Parties.size();
        SelectPartyButtons[i]->SetActive(isThere);
        if (!isThere) continue;
        SelectPartyButtons[i]->ChangeSelected(static_cast<int>(i) == state.SelectPartyIndex);
        SelectPartyButtons[i]->SetText(state.Parties[i].Name);
    }
    AssistCell->UpdateUI(state.AssistCharacter());
    EventBonusButton->Self().SetActive(EventBonus::IsShownNow());
    ShowPower();
}

void DeckSelectMenu::ShowPower()
{
    const auto& quest = gv::Instance().SelectedQuest;
    const int own = gv::Instance().CurrentParty().TotalCP();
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
    return SaveParties().Last().FlatMap([next](Unit) { return next; });
}

Stream<Unit> DeckSelectMenu::OpenConfirmation()
{
    const auto& state = gv::Instance();
    if (!state.SelectedQuest) return MessageBox::Error("クエストを選択してください", "エラー");
    SaveBeforeStart().Subscribe().AddTo(this);
    return QuestConfirmDialog->Open(state.SelectedQuest, state.StaminaView.Token(), state.AssistCharacter() != nullptr);
}

Flow<Unit> DeckSelectMenu::SaveBeforeStart()
{
    SoloMatching->CanStart.Set(false);
    co_await SaveParties().Last();
    SoloMatching->CanStart.Set(true);
}

Stream<Unit> DeckSelectMenu::OpenAssistSelect()
{
    if (!gv::Instance().SelectedQuest) return MessageBox::Error("クエストを選択してください", "エラー");
    return MenuTransitionController::Instance().Open("AssistSelect");
}

// ---- Exchanging and moving members

void DeckSelectMenu::OpenCharacterUIEdit(std::size_t cell)
{
    SoundPlayer::Instance().PlaySFX("se_menu_tap_common");
    PartyWindow->SetActive(false);
    PartyEdit->SetVisible(true, positions[cell]);
}

// The photograph comes off its peg and follows the finger.
Flow<Unit> DeckSelectMenu::ChangeCharacter(std::size_t cell)
{
    const auto& pressed = PartyMemberNodes[cell];
    if (!pressed->Character()) co_return;
    _currentEditStatus.Set(EditStatus::Moving);
    pressed->SetActive(false);
    MovePartyMemberNode->SetActive(true);
    MovePartyMemberNode->UpdateUI(pressed->Character());

    float x = 0;
    const auto moving = MovePartyMemberNode->Get<Rectangle>();
    co_await Observable::EveryUpdate([moving, &x] {
        const auto& pointers = Input::Current().Pointers();
        if (pointers.empty() || pointers[0].phase == PointerPhase::Ended) return false;
        x = pointers[0].position.x;
        moving->SetAnchoredPosition({moving->Above()->ToLocal(pointers[0].position).x, moving->AnchoredPosition().y});
        return true;
    }).IsFalse();

    MovePartyMemberNode->SetActive(false);
    _currentEditStatus.Set(EditStatus::Editing);
    for (std::size_t other = 0; other < PartyMemberNodes.size(); ++other) {
        if (other == cell || !PartyMemberNodes[other]->IsBelow(x)) continue;
        Swap(cell, other);
        break;
    }
    pressed->SetActive(true);
}

// The leader's place is never free.
void DeckSelectMenu::Swap(std::size_t cell, std::size_t other)
{
    const auto moved = PartyMemberNodes[cell]->Character();
    const auto replaced = PartyMemberNodes[other]->Character();
    if (cell == leaderCell && !replaced) return;
    PartyMemberNodes[cell]->UpdateUI(replaced);
    PartyMemberNodes[other]->UpdateUI(moved);
    UpdateParty();
}

void DeckSelectMenu::UpdateParty()
{
    auto& state = gv::Instance();
    auto& ids = state.Parties.at(state.SelectPartyIndex).IDs;
    ids.resize(PartyMemberNodes.size());
    for (std::size_t i = 0; i < PartyMemberNodes.size(); ++i) {
        const auto& character = PartyMemberNodes[i]->Character();
        ids[static_cast<std::size_t>(positions[i])] = character ? character->ID : "";
    }
}

}
