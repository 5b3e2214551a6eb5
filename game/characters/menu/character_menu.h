#pragma once

#include "engine/ui/label.h"
#include "game/state/scene_parameter.h"
#include "game/ui/character_opener.h"
#include "game/ui/exclusive_button_block_ui.h"
#include "game/ui/loadable_menu.h"

namespace Orvane {

class CharacterGrowWindow;
class CharacterListWindow;
class CharacterSkillReinforcementDialog;
class CharacterStrengthenDialog;
class CharacterUIDetailWindow;
class EventBonusDialog;
class PartyBoard;
class PartyEdit;
class PartyNameDialog;

// The menu "Character": the player's parties, or all of his characters, of whom each can be looked at and can grow.
// What he changes of his parties lies in gv until he leaves; then the server gets it.
class CharacterMenu : public ExclusiveButtonBlockUI, public ILoadableMenu, public ICharacterOpener {
public:
    Stream<Unit> Load() override;
    Stream<LoadList> GetPreLoaders() override;
    Stream<std::string> OpenDetail(const std::string& characterID) override;

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    void BindParty();
    void BindGrowth();
    void ShowPower();
    void CloseWindows();
    void LeaveForHome();
    Stream<Unit> Saved(Stream<Unit> next);

    Ref<Button> BackButton, HomeButton, EventBonusButton, ChangeNameButton;
    Ref<Button> FlagsButton;  // tells what the flags mean, where all faces are
    Ref<Label> Title, TotalHPText, TotalCPText;
    Ref<Entity> CharacterTeam;
    Ref<CharacterListWindow> CharacterList;
    Ref<Orvane::PartyBoard> PartyBoard;
    Ref<Orvane::PartyEdit> PartyEdit;
    Ref<Orvane::PartyNameDialog> PartyNameDialog;
    Ref<Orvane::EventBonusDialog> EventBonusDialog;
    Ref<Orvane::CharacterUIDetailWindow> CharacterUIDetailWindow;
    Ref<Orvane::CharacterStrengthenDialog> CharacterStrengthenDialog;
    Ref<Orvane::CharacterGrowWindow> CharacterGrowWindow;
    Ref<Orvane::CharacterSkillReinforcementDialog> CharacterSkillReinforcementDialog;

    CharacterSceneEnum _scene = CharacterSceneEnum::CharacterList;
    Subject<std::string> _changed;  // the ids of those who have grown
};

}
