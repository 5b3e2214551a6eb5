/*
 * Lists what each sheet of a roulette bingo gives and marks what the player has already got.
 * Initialize stores the bingo, the current sheet and the card, then hands the sheet number to the
 * selector. The selector's Select serves the arrows, the numbered buttons and the opening alike:
 * it refreshes the buttons and sends out the number, and the subscription made in OnStart rebuilds
 * the list from it.
 */
#include "game/events/treasurehunter/bingo/reward_list_dialog.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "game/data/master_loader.h"
#include "game/data/models/character.h"
#include "game/data/models/item_catalogue.h"
#include "game/data/special_item_detail.h"
#include "game/data/tables/roulette_tables.h"
#include "game/ui/tab.h"

namespace Orvane {

FIELDS(RouletteBingoRewardListCell, RewardIcon, ItemName, RewardDescription, ObtainedObject)
FIELDS(RewardListSheetSelector, PrevButton, NextButton, SheetButtons)
FIELDS(RouletteBingoRewardListDialog, BASE(DialogBase), CloseButton, SheetSelector, RewardScrollRect, Rewards)

namespace {

std::string NameOf(const Gift& gift)
{
    // Orbs, gold and the token item go by their type alone; characters and other items are looked
    // up by ID, and an unknown one gets an empty name.
    switch (gift.Type) {
        case ItemType::Character: {
            const auto character = MasterLoader::GetMaster<Models::Character>(gift.ID);
            return character ? character->Name : "";
        }
        case ItemType::FreeOrb:
        case ItemType::PaidOrb:
            return SpecialItemDetail::OrbName();
        case ItemType::G:
            return SpecialItemDetail::GoldName();
        case ItemType::TokenRecoverItem:
            return SpecialItemDetail::TokenRecoverName();
        default:
            const auto item = Models::FindItem(gift.ID);
            return item ? item->Name : "";
    }
}

}

void RouletteBingoRewardListCell::InitializeUI(const Content& content)
{
    RewardIcon->Show(content.Item);
    ItemName->SetText(NameOf(content.Item));
    RewardDescription->SetText(content.Description);
    ObtainedObject->SetActive(content.IsObtained);
}

// ---- The sheets

std::vector<int> RewardListSheetSelector::CalcSheetNumbers(int sheetNo, int maxSheetNo, int buttons)
{
    // Keeps the chosen sheet in the middle where it can. With 5 buttons and 10 sheets, sheet 9
    // would start at 7 but is held at 6, giving 6 to 10. With only 3 sheets the first number is
    // -1, and Select hides the numbers below 1.
    const int first = std::min(std::max(sheetNo - buttons / 2, 1), maxSheetNo - buttons + 1);
    std::vector<int> numbers;
    for (int i = 0; i < buttons; ++i) numbers.push_back(first + i);
    return numbers;
}

void RewardListSheetSelector::OnStart()
{
    Bind(PrevButton, _canChangePrevSheet, MenuButtonType::Common, [this] { Select(_sheetNo.Value() - 1); });
    Bind(NextButton, _canChangeNextSheet, MenuButtonType::Common, [this] { Select(_sheetNo.Value() + 1); });
    for (const auto& button : SheetButtons) {
        button->SubscribeClickButton(ScreenBlock(), MenuButtonType::Common);
        button->OnTap().Subscribe([this](int sheetNo) { Select(sheetNo); }).AddTo(this);
    }
}

void RewardListSheetSelector::InitializeUI(int sheetNo, int maxSheetNo)
{
    // Has to be set before Select, which works out the button numbers and the limit of the next
    // button from it.
    _maxSheetNo = maxSheetNo;
    Select(sheetNo);
}

void RewardListSheetSelector::Select(int sheetNo)
{
    const auto numbers = CalcSheetNumbers(sheetNo, _maxSheetNo, static_cast<int>(SheetButtons.size()));
    for (std::size_t i = 0; i < numbers.size(); ++i) {
        SheetButtons[i]->SetActive(numbers[i] >= 1);
        SheetButtons[i]->Initialize(numbers[i]);
        SheetButtons[i]->SetText(std::to_string(numbers[i]));
        SheetButtons[i]->ChangeSelected(numbers[i] == sheetNo);
    }
    _canChangePrevSheet.Set(sheetNo != 1);
    _canChangeNextSheet.Set(sheetNo != _maxSheetNo);
    _sheetNo.SetAndNotify(sheetNo);
}

// ---- The list

void RouletteBingoRewardListDialog::Initialize(const Models::RouletteBingo& bingo, int sheetNo, const BingoCard& card)
{
    SetActive(true);
    // Only the address is kept, so the bingo has to outlive the dialog's use of it.
    _bingo = &bingo;
    _currentSheetNo = sheetNo;
    _card = card;
    // Comes last, because the list that this redraws reads the three fields above.
    SheetSelector->InitializeUI(sheetNo, bingo.SheetCount);
}

void RouletteBingoRewardListDialog::OnStart()
{
    BindClose(CloseButton, MenuButtonType::CloseWindow, Cause::Complete);
    SheetSelector->SheetNo()
        .Filter([](int sheetNo) { return sheetNo > 0; })
        .Subscribe([this](int sheetNo) {
            Rewards->Show<RouletteBingoRewardListCell>(
                GetRewardList(sheetNo), [](auto& cell, const auto& content) { cell.InitializeUI(content); });
            RewardScrollRect->ScrollToTop();
        })
        .AddTo(this);
}

std::vector<RouletteBingoRewardListCell::Content> RouletteBingoRewardListDialog::GetRewardList(int sheetNo) const
{
    const BingoSheet sheet(*_bingo, sheetNo);
    // If the player is on sheet 3, sheets 1 and 2 count as fully obtained, sheet 3 asks the card
    // and later sheets have nothing yet.
    const bool isDone = sheetNo < _currentSheetNo;
    const bool isCurrent = sheetNo == _currentSheetNo;
    std::vector<RouletteBingoRewardListCell::Content> list;
    for (const auto& item : sheet.Items) {
        const int cell = RouletteBingoExtensions::PositionNoToBingoIndex(item.PositionNo);
        list.push_back({item.RewardItem, Format("ルーレット{0}等の報酬", item.Prize),
                        isDone || (isCurrent && _card.GetOpenCell(cell))});
    }
    int line = 0;
    for (const auto& reward : sheet.LineRewards) {
        ++line;
        // Line rewards go by how many lines are done, not by which: with 2 lines the first two are
        // obtained.
        list.push_back({reward, Format("{0}のビンゴ{1}列目達成報酬", sheet.SheetName(), line),
                        isDone || (isCurrent && _card.BingoCount() >= line)});
    }
    return list;
}

}
