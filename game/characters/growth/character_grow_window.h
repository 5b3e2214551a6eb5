/*
 * Lets a caller show the growth board of one character and hear what comes of it. BackEvent and
 * HomeEvent fire after the window has closed itself, so the caller is left with choosing the next
 * screen; OnUpdateCharacter gives the character's ID once a release has been shown.
 */
#pragma once

#include "engine/ui/paper_figure.h"
#include "game/data/user/user_character.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

class AwakeningDialog;
class GrowthBoard;
class GrowthBoardCharacterView;
class GrowthBoardProgressView;
class GrowthPanelBulkReleaseConfirmDialog;
class GrowthPanelDetailDialog;
class ItemListDialog;

// The growth board of one of the player's characters, with what it has made of him so far.
class CharacterGrowWindow : public ExclusiveButtonBlockUI {
public:
    Stream<Unit> Open(const std::string& characterID);  // yields at once
    // Changes the character without making the window active; Open does both.
    void SetCharacter(const std::string& characterID);
    void Close();

    Stream<Unit> BackEvent() const { return _backEvent; }
    Stream<Unit> HomeEvent() const { return _homeEvent; }
    Stream<std::string> OnUpdateCharacter() const { return _updated; }

protected:
    void OnCreate() override;

private:
    void OpenPanel(const std::string& panelID);
    void ShowRelease(const std::vector<std::string>& panelIDs);
    void ShowProgress();
    Flow<Unit> Celebrate(bool hasAwakened);

    Ref<Button> BackButton, HomeButton, BulkReleaseButton, ItemList;
    Ref<GrowthPanelDetailDialog> PanelDetailDialog;
    Ref<GrowthPanelBulkReleaseConfirmDialog> BulkReleaseConfirmDialog;
    // This member and the next bear the names of their types, so the types are qualified with the
    // namespace.
    Ref<Orvane::ItemListDialog> ItemListDialog;
    Ref<Orvane::AwakeningDialog> AwakeningDialog;
    Ref<GrowthBoard> Board;
    Ref<GrowthBoardCharacterView> CharacterView;
    Ref<GrowthBoardProgressView> ProgressView;
    Ref<PaperFigure> Runner;  // stands on the first panel

    // Null until the first SetCharacter. A release dereferences it, so a character has to be set
    // before.
    OwnedCharacter _character;
    Life _celebration;
    Subject<Unit> _backEvent, _homeEvent;
    Subject<std::string> _updated;
};

}
