#pragma once

#include "engine/ui/label.h"
#include "game/coop/deck_member.h"
#include "game/data/game_config.h"
#include "game/ui/loadable_menu.h"

namespace Orvane {

class EventBonusDialog;
class PartyEdit;
class SoloMatching;
class Tab;

namespace Quest::View {
class QuestBG;
class QuestConfirmDialog;
}

// Who runs. The player chooses one of his parties, exchanges and moves its members, and borrows a friend's character.
// Changes lie in gv until he goes on or back; then the server gets them.
class DeckSelectMenu : public ExclusiveButtonBlockUI, public ILoadableMenu {
protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    enum class EditStatus { Editing, Moving };

    void BindButtons();
    void BindCells();
    void BindPartyEdit();

    void UpdateUI();
    void ShowPower();
    void UpdateParty();
    Stream<Unit> Saved(Stream<Unit> next);
    Flow<Unit> SaveBeforeStart();
    Stream<Unit> OpenConfirmation();
    Stream<Unit> OpenAssistSelect();
    void OpenCharacterUIEdit(std::size_t cell);
    Flow<Unit> ChangeCharacter(std::size_t cell);
    void Swap(std::size_t cell, std::size_t other);

    Ref<Button> BackButton, HomeButton, OKButton, EventBonusButton;
    Ref<Entity> WalletInfomation, PlayButtonObject;
    std::vector<Ref<Tab>> SelectPartyButtons;
    std::vector<Ref<DeckMemberCell>> PartyMemberNodes;  // left, centre, right
    Ref<DeckMemberCell> MovePartyMemberNode;            // under the finger
    Ref<Label> NeedCPText, SelfCPText;
    Ref<Entity> PowerView, EnoughSign;
    Ref<Orvane::AssistCell> AssistCell;
    Ref<Entity> PartyWindow;
    Ref<Quest::View::QuestConfirmDialog> QuestConfirmDialog;
    Ref<Orvane::EventBonusDialog> EventBonusDialog;
    Ref<Orvane::PartyEdit> PartyEdit;
    Ref<Quest::View::QuestBG> QuestBG;
    Ref<Orvane::SoloMatching> SoloMatching;

    Property<EditStatus> _currentEditStatus{EditStatus::Editing};
};

}
