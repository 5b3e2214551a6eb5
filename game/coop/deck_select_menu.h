#pragma once

#include "engine/ui/label.h"
#include "game/characters/party/deck_member.h"
#include "game/ui/loadable_menu.h"

namespace Orvane {

class EventBonusDialog;
class PartyBoard;
class PartyEdit;
class SoloMatching;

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
    void BindButtons();
    void UpdateUI();
    void ShowPower();
    Stream<Unit> Saved(Stream<Unit> next);
    Flow<Unit> SaveBeforeStart();
    Stream<Unit> OpenConfirmation();
    Stream<Unit> OpenAssistSelect();

    Ref<Button> BackButton, HomeButton, OKButton, EventBonusButton;
    Ref<Entity> WalletInfomation, PlayButtonObject;
    Ref<Orvane::PartyBoard> PartyBoard;
    Ref<Label> NeedCPText, SelfCPText;
    Ref<Entity> EnoughSign;
    Ref<Orvane::AssistCell> AssistCell;
    Ref<Quest::View::QuestConfirmDialog> QuestConfirmDialog;
    Ref<Orvane::EventBonusDialog> EventBonusDialog;
    Ref<Orvane::PartyEdit> PartyEdit;
    Ref<Quest::View::QuestBG> QuestBG;
    Ref<Orvane::SoloMatching> SoloMatching;
};

}
