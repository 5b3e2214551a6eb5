/*
 * Ties a scroller to a list of tips. A new selection goes into the shared context first, then to
 * OnSeleted and the cells, so both find the new index there. When the time of a page is up,
 * OnUpdate scrolls on to the next tip.
 */
#include "game/ui/data_download_scroll_view.h"

namespace Orvane {

FIELDS(DataDownloadScrollView, BASE(CellViewBase), Scroller, OriginalTemplate, ChangePageTime)

namespace {

constexpr float turnTime = 0.35f;

}

void DataDownloadScrollView::Initialize()
{
    Scroller->OnPositionChanged().Subscribe([this](float at) { UpdatePosition(at); }).AddTo(this);
    Scroller->OnSelectionChanged().Subscribe([this](int index) { UpdateSelection(index); }).AddTo(this);
}

void DataDownloadScrollView::OnUpdate()
{
    // The time stands still while the scroller moves.
    if (Items().empty() || Scroller->IsMoving()) return;
    _secondUntilNextBanner -= Time().delta;
    if (_secondUntilNextBanner > 0) return;
    OnNext();
    _secondUntilNextBanner = ChangePageTime;
}

void DataDownloadScrollView::UpdateData(const std::vector<Models::TipsData>& tips)
{
    UpdateContents(tips);
    Scroller->SetItemCount(static_cast<int>(tips.size()));
    Scroller->JumpTo(0);
}

void DataDownloadScrollView::UpdateSelection(int index)
{
    if (index == SharedContext().SelectedIndex) return;
    const int count = static_cast<int>(Items().size());
    SharedContext().SelectedIndex = index < count ? index : index - count;
    if (OnSeleted) OnSeleted(SharedContext().SelectedIndex);
    Refresh();
}

void DataDownloadScrollView::TurnTo(int index)
{
    const int count = static_cast<int>(Items().size());
    if (count == 0) return;
    // Adding count keeps the remainder from going negative: with 5 tips, -1 gives 4 and 5 gives 0.
    Scroller->ScrollTo((index + count) % count, turnTime);
}

}
