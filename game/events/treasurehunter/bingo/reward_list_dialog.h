#pragma once

#include "engine/ui/label.h"
#include "engine/ui/list_view.h"
#include "engine/ui/scroll_view.h"
#include "game/events/treasurehunter/bingo/roulette_data.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

class Tab;

// One prize of a sheet, with a tick if the player has it.
class RouletteBingoRewardListCell : public UIBase {
public:
    struct Content {
        Gift Item;
        std::string Description;
        bool IsObtained = false;
    };
    void InitializeUI(const Content& content);

private:
    Ref<GiftSlot> RewardIcon;
    Ref<Label> ItemName, RewardDescription;
    Ref<Entity> ObtainedObject;
};

// Turns over the sheets: one back, one on, or straight to one of the numbers around the sheet that shows.
class RewardListSheetSelector : public ScreenPart {
public:
    Stream<int> SheetNo() const { return _sheetNo; }
    void InitializeUI(int sheetNo, int maxSheetNo);

    // Which numbers stand on so many buttons. Before the first sheet there may be free places, which count down to 0
    // and below.
    static std::vector<int> CalcSheetNumbers(int sheetNo, int maxSheetNo, int buttons);

protected:
    void OnStart() override;

private:
    void Select(int sheetNo);

    Ref<Button> PrevButton, NextButton;
    std::vector<Ref<Tab>> SheetButtons;
    Property<int> _sheetNo;
    Property<bool> _canChangePrevSheet, _canChangeNextSheet;
    int _maxSheetNo = 1;
};

// All that a roulette bingo gives, sheet by sheet: first the wheel's prizes, then those for lines.
class RouletteBingoRewardListDialog : public DialogBase {
public:
    void Initialize(const Models::RouletteBingo& bingo, int sheetNo, const BingoCard& card);  // where the player is

protected:
    void OnStart() override;

private:
    std::vector<RouletteBingoRewardListCell::Content> GetRewardList(int sheetNo) const;

    Ref<Button> CloseButton;
    Ref<RewardListSheetSelector> SheetSelector;
    Ref<ScrollView> RewardScrollRect;
    Ref<ListView> Rewards;

    const Models::RouletteBingo* _bingo = nullptr;  // a row of a table that stays
    int _currentSheetNo = 1;
    BingoCard _card;
};

}
