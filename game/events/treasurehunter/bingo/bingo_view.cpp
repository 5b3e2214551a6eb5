/*
 * Lays out the bingo sheet, shows which cells are open and plays the short animations.
 * InitializeUI makes the cells and has to run before StartOpenCell or SetOpenCell of the sheet,
 * since these look a cell up by its position in the list it fills.
 */
#include "game/events/treasurehunter/bingo/bingo_view.h"

#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "framework/assets/template_factory.h"

namespace Orvane {

FIELDS(BingoSectionCell, RewardIcon, GetIcon)
FIELDS(BingoView, SectionParent, SectionTemplate)
FIELDS(BingoAnimationView, Animator, RewardIcons, LineCount)

void BingoSectionCell::SetData(const Gift& reward, bool isOpen)
{
    RewardIcon->Show(reward);
    SetOpenCell(isOpen);
}

void BingoSectionCell::SetOpenCell(bool isOpen)
{
    GetIcon->Self().SetActive(isOpen);
    if (isOpen) GetIcon->Play("Still");
}

Stream<Unit> BingoSectionCell::StartOpenCell() { return PlayToEnd(GetIcon, "Stamp"); }

void BingoView::InitializeUI(const std::vector<RouletteItem>& items, const BingoCard& card)
{
    // Cells are made only as far as they are lacking; a later call fills the same ones with new
    // data.
    while (_sectionCells.size() < items.size()) {
        const int position = static_cast<int>(_sectionCells.size()) + 1;
        const int place = RouletteBingoExtensions::PositionNoToBingoIndex(position);
        const auto cell = TemplateFactory::Clone<BingoSectionCell>(*SectionTemplate, {.parent = SectionParent.Get()});
        // Place 4 is the middle. Place 5 gives column 1 and row 0, so it lies at (126, 0).
        const auto column = static_cast<float>(place % 3 - 1);
        const auto row = static_cast<float>(1 - place / 3);
        cell->Self().Get<Rectangle>()->SetAnchoredPosition({column * CellSpace, row * CellSpace});
        _sectionCells.push_back(cell);
    }
    for (std::size_t i = 0; i < items.size(); ++i) {
        // Cells are stored by wheel position, but the card is asked by place on the sheet, so the
        // number is converted.
        const int cell = RouletteBingoExtensions::PositionNoToBingoIndex(static_cast<int>(i) + 1);
        _sectionCells[i]->SetData(items[i].RewardItem, card.GetOpenCell(cell));
    }
}

Stream<Unit> BingoAnimationView::PlayAnimation(const std::vector<Gift>& rewards, int lineCount)
{
    SetActive(true);
    // Rewards beyond the number of icons are left out, and spare icons are hidden.
    for (std::size_t i = 0; i < RewardIcons.size(); ++i) {
        RewardIcons[i]->SetActive(i < rewards.size());
        if (i < rewards.size()) RewardIcons[i]->Show(rewards[i]);
    }
    LineCount->SetActive(lineCount > 1);
    LineCount->GetInChildren<Label>()->SetText("×" + std::to_string(lineCount));
    return PlayToEnd(Animator, "Show").Do([this](Unit) { SetActive(false); });
}

}
