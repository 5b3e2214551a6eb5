/*
 * Declares the menu for borrowing a character and the cell that shows one candidate. The menu
 * makes its cells from AssistListCellOriginal and listens to their SelectedEvent; a cell knows
 * nothing of the others, so the menu sets the selection frames on all of them.
 */
#pragma once

#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "game/data/assist_data.h"
#include "game/ui/exclusive_button_block_ui.h"
#include "game/ui/loadable_menu.h"

namespace Orvane {

class CharacterNode;
class SpecialSkillCell;

namespace Quest::View {
class QuestBG;
}

// Somebody else's character that would come along.
class AssistListCell : public ScreenPart {
public:
    void Initialize(const AssistData& candidate);
    void SetSelect(bool isSelected) { SelectFrameObject->SetActive(isSelected); }
    const AssistData& Candidate() const { return _candidate; }
    Stream<Unit> SelectedEvent() const { return _selected; }

protected:
    void OnStart() override;

private:
    Ref<Label> UserName, CharacterName;
    Ref<Entity> FollowLabelObject;
    // The member hides the class of the same name, hence the Orvane:: before the type.
    Ref<Orvane::CharacterNode> CharacterNode;
    Ref<Orvane::SpecialSkillCell> SpecialSkillCell;
    Ref<Label> EventBonusText;
    Ref<Button> CharacterButton;
    Ref<Entity> SelectFrameObject;
    AssistData _candidate;
    Subject<Unit> _selected;
};

// Where the player borrows a character for the coming quest: from those whom he follows, or from others.
class AssistSelectMenu : public ExclusiveButtonBlockUI, public ILoadableMenu {
public:
    // Being the same path as the reload button, this also blocks that button for a while.
    Stream<Unit> Load() override { return ReloadGetAssist(); }

protected:
    void OnEnable() override;
    void OnStart() override;

private:
    Stream<Unit> ReloadGetAssist();
    void UpdateUI(const std::vector<AssistData>& candidates);
    void Select(std::size_t index);
    Stream<Unit> Confirm();

    Ref<Entity> WalletInfomation, Empty;
    Ref<Button> HomeButton, OKButton, ReloadButton;
    Ref<ScrollView> ScrollRect;
    Ref<Entity> Contents;
    Ref<Entity> AssistListCellOriginal;
    Ref<Quest::View::QuestBG> QuestBG;

    // May hold more cells than there are candidates; the surplus is hidden.
    std::vector<Ref<AssistListCell>> _assistListCells;
    // An index into _assistListCells, or -1 for nobody.
    int _selected = -1;
    Property<bool> _canReloadGetAssist{true};
    SerialSubscription _reloadTrue;
};

}
