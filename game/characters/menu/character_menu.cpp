/*
 * Joins the party editor, the character list and the windows for one character into a single menu.
 * Load picks the scene, and OnEnable shows either the team or the list accordingly. OnCreate wires
 * the windows together: growth in any of them updates the detail window and is passed on through
 * _changed. The ways out that are bound here, back and home, go through Saved, so party changes
 * reach the server before the menu is left.
 */
#include "game/characters/menu/character_menu.h"

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "game/characters/character_detail_window.h"
#include "game/characters/event_bonus.h"
#include "game/characters/growth/character_grow_window.h"
#include "game/characters/growth/character_skill_reinforcement_dialog.h"
#include "game/characters/growth/character_strengthen_dialog.h"
#include "game/characters/menu/character_list_window.h"
#include "game/characters/menu/party_name_dialog.h"
#include "game/characters/party/party_board.h"
#include "game/characters/party/party_edit.h"
#include "game/characters/party/party_saving.h"
#include "game/quest/quest_helper.h"
#include "game/state/gv.h"
#include "game/ui/icon_loaders.h"
#include "game/ui/menu_transition_controller.h"
#include "game/ui/tips_ui.h"

namespace Orvane {

FIELDS(CharacterMenu, BackButton, HomeButton, EventBonusButton, FlagsButton, ChangeNameButton, Title, TotalHPText,
       TotalCPText, CharacterTeam, CharacterList, PartyBoard, PartyEdit, PartyNameDialog, EventBonusDialog,
       CharacterUIDetailWindow, CharacterStrengthenDialog, CharacterGrowWindow, CharacterSkillReinforcementDialog)

// ---- Its life

void CharacterMenu::OnCreate()
{
    ExclusiveButtonBlockUI::OnCreate();
    // The button is tied to the board's IsStill, so the parties are not saved and left while the
    // board is in motion.
    Bind(BackButton, PartyBoard->IsStill(), MenuButtonType::Return,
         [this] { return Saved(MenuTransitionController::Instance().BackTransition()); });
    Bind(HomeButton, PartyBoard->IsStill(), MenuButtonType::Common,
         [this] { return Saved(MenuTransitionController::Instance().Transition("Home")); });
    // The list hands this menu to its faces as their opener, and OpenDetail is the answer to it.
    CharacterList->Initialize(Ref<ICharacterOpener>(this));
    BindParty();
    BindGrowth();
}

Stream<Unit> CharacterMenu::Load()
{
    // Deferred, so the parameter is read when the loading begins and not when the stream is made.
    return Defer([this] {
        auto& parameter = gv::Instance().SceneParameter;
        // Without a parameter the scene of the last visit stays; at first that is the character
        // list.
        if (parameter.IsCharacterSceneParameterAvailable()) _scene = parameter.GetCharacterSceneParameter();
        return ReturnUnit();
    });
}

Stream<ILoadableMenu::LoadList> CharacterMenu::GetPreLoaders()
{
    LoadList faces;
    for (const auto& character : gv::Instance().GetUserCharacters()) {
        const CharacterIconSettings face(character->ID, CharacterAssetType::SquareIcon);
        // One load for each owned character, whichever scene is shown, since both need the faces.
        faces.push_back(CharacterAssetLoader::LoadSprite(face).ToUnit());
    }
    return Return(std::move(faces));
}

void CharacterMenu::OnEnable()
{
    const bool isTeamEdit = _scene == CharacterSceneEnum::TeamEdit;
    // Comes first, because windows may still be open from the last visit.
    CloseWindows();
    Title->SetText(isTeamEdit ? "編成" : "キャラ");
    CharacterTeam->SetActive(isTeamEdit);
    CharacterList->SetActive(!isTeamEdit);
    FlagsButton->Self().SetActive(EventBonus::IsShownNow(BonusEvent::Current));
    // What follows concerns only the parties; the list has its own OnEnable.
    if (!isTeamEdit) return;
    PartyBoard->UpdateUI();
    TipsUI::ShowTipsAtFirstVisit(Models::TipsSceneID::CharacterEdit).Subscribe().AddTo(this);
}

void CharacterMenu::CloseWindows()
{
    PartyEdit->SetVisible(false);
    CharacterUIDetailWindow->Close();
    CharacterStrengthenDialog->SetActive(false);
    CharacterGrowWindow->Close();
}

// If saving fails, the player stays, and so do his changes.
Stream<Unit> CharacterMenu::Saved(Stream<Unit> next)
{
    // Last waits until the saving has completed, and only then is the change of menu followed. The
    // new quest is selected after that, so it comes last of the three.
    return SaveParties().Last().FlatMap([next](Unit) { return next; }).FlatMap([](Unit) {
        return QuestHelper::SelectNewQuest();
    });
}

void CharacterMenu::LeaveForHome()
{
    // Requests from the windows come as events and not from a button bound here, so they are run
    // through the button block to get the same exclusion as a press.
    ButtonBlock().Run({[this] { return Saved(MenuTransitionController::Instance().Transition("Home")); }});
}

// ---- Parties

void CharacterMenu::BindParty()
{
    const auto isStill = PartyBoard->IsStill();
    for (const auto& button : {EventBonusButton, FlagsButton}) {
        Bind(button, isStill, MenuButtonType::Common, [this] { return EventBonusDialog->Open(); });
    }
    Bind(ChangeNameButton, isStill, MenuButtonType::OpenWindow, [this] { return PartyNameDialog->Open(); });
    // The board has to be drawn again, because the name is changed in gv and not in the board.
    PartyNameDialog->BackEvent().Subscribe([this](Unit) { PartyBoard->UpdateUI(); }).AddTo(this);
    PartyBoard->OnChange().Subscribe([this](Unit) { ShowPower(); }).AddTo(this);
    PartyEdit->SetDetail([this](const std::string& id) { return CharacterUIDetailWindow->Open(id); });
    // The character may have grown in the detail window, so the editor shows its data again on
    // return.
    CharacterUIDetailWindow->BackEvent().Subscribe([this](Unit) { PartyEdit->Refresh(); }).AddTo(this);
    PartyEdit->OnTappedHomeButton().Subscribe([this](Unit) { LeaveForHome(); }).AddTo(this);
}

void CharacterMenu::ShowPower()
{
    // Read from gv at each change of the board, so the sums belong to the party that is current
    // then.
    const auto& party = gv::Instance().CurrentParty();
    TotalHPText->SetText(FormatNumber(party.TotalHP(), "N0"));
    TotalCPText->SetText(FormatNumber(party.TotalCP(), "N0"));
    EventBonusButton->Self().SetActive(EventBonus::IsShownNow(BonusEvent::Current));
}

// ---- One character

Stream<std::string> CharacterMenu::OpenDetail(const std::string& characterID)
{
    // Nothing opens until someone subscribes. The subscriber then hears the id each time this
    // character has grown; growth of others is filtered out. The window's own stream is bound to
    // this menu, not to the subscriber.
    return Defer([this, characterID] {
        CharacterUIDetailWindow->Open(characterID).Subscribe().AddTo(this);
        return _changed.Filter([characterID](const std::string& id) { return id == characterID; });
    });
}

void CharacterMenu::BindGrowth()
{
    // Both windows are opened by id in the same way, so one generic helper serves them.
    const auto open = [this](const Stream<std::string>& asked, auto window) {
        asked.FlatMap([window](const std::string& id) { return window->Open(id); }).Subscribe().AddTo(this);
    };
    open(CharacterUIDetailWindow->OnLevelUp(), CharacterStrengthenDialog);
    open(CharacterUIDetailWindow->OnGrowthBoard(), CharacterGrowWindow);
    CharacterUIDetailWindow->OnSkill()
        .FlatMap([this](const auto& skill) {
            return CharacterSkillReinforcementDialog->Open(skill.CharacterID, skill.Type);
        })
        .Subscribe([this](Unit) {
            // Open yields in either case, so it is the dialog's active state that tells whether
            // the figure has to make room.
            const bool isThere = CharacterSkillReinforcementDialog->Self().IsActiveSelf();
            CharacterUIDetailWindow->SetFigureVisible(!isThere);  // he stands on the dialog
        })
        .AddTo(this);
    // The counterpart to the hiding above: without it the figure would stay away once the dialog
    // has closed.
    CharacterSkillReinforcementDialog->OnClose()
        .Subscribe([this](auto) { CharacterUIDetailWindow->SetFigureVisible(true); })
        .AddTo(this);

    for (const auto& updated :
         {CharacterStrengthenDialog->OnUpdateCharacter(), CharacterGrowWindow->OnUpdateCharacter(),
          CharacterSkillReinforcementDialog->OnUpdateCharacter()}) {
        updated
            .Subscribe([this](const std::string& id) {
                // The detail window is brought up to date before the listeners of OpenDetail are
                // told, so they find it already showing the new values.
                CharacterUIDetailWindow->UpdateUI(id);
                _changed.OnNext(id);
            })
            .AddTo(this);
    }
    // The list stood behind the window and still shows the old values until it is filled again.
    CharacterUIDetailWindow->BackEvent().Subscribe([this](Unit) { CharacterList->Refresh(); }).AddTo(this);
    for (const auto& home : {CharacterUIDetailWindow->HomeEvent(), CharacterStrengthenDialog->HomeEvent(),
                             CharacterGrowWindow->HomeEvent()}) {
        home.Subscribe([this](Unit) { LeaveForHome(); }).AddTo(this);
    }
}

}
