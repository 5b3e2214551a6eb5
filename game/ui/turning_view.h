/*
 * Keeps a looping row of pages in step with a scroller and turns to the next page when a countdown
 * ends. OnNext, OnPrev and the countdown only ask the scroller to move. Its position then moves
 * the cells, and its selection comes back through UpdateSelection into the context that the cells
 * share.
 */
#pragma once

#include "engine/ui/cell_view.h"
#include "engine/ui/scroller.h"
#include "framework/names.h"

namespace Orvane {

// A row of pages that turn by themselves while nobody touches them. The context of the cells has the `SelectedIndex`.
template<class Item, class Context> class TurningView : public CellView<Item, Context> {
public:
    void UpdateData(std::vector<Item> items)
    {
        this->UpdateContents(std::move(items));
        Scroller->SetItemCount(Count());
        _secondUntilNextBanner = ChangePageTime;
    }
    void UpdateSelection(int index)
    {
        int& selected = this->SharedContext().SelectedIndex;
        // Without this a repeated report would call the listener and refresh the cells again.
        if (index == selected) return;
        selected = index;
        // Called after the context has changed, so a listener that asks for SelectedIndex gets the
        // new page.
        if (OnSeleted) OnSeleted(index);
        this->Refresh();
    }
    int SelectedIndex() { return this->SharedContext().SelectedIndex; }
    void OnNext() { TurnTo(SelectedIndex() + 1); }
    void OnPrev() { TurnTo(SelectedIndex() - 1); }

    Function<void(int)> OnSeleted;  // the page to which it is on its way

protected:
    Ref<engine::Scroller> Scroller;
    Ref<Entity> OriginalTemplate;
    float ChangePageTime = 10;

private:
    int Count() const { return static_cast<int>(this->Items().size()); }
    Ref<Entity> CellTemplate() override { return OriginalTemplate; }

    void Initialize() override
    {
        this->_loop = true;  // behind the last page comes the first
        Scroller->OnPositionChanged().Subscribe([this](float at) { this->UpdatePosition(at); }).AddTo(this);
        Scroller->OnSelectionChanged().Subscribe([this](int index) { UpdateSelection(index); }).AddTo(this);
    }
    void OnUpdate() override
    {
        // The countdown stands still while the scroller moves.
        if (Count() == 0 || Scroller->IsMoving()) return;
        _secondUntilNextBanner -= Time().delta;
        if (_secondUntilNextBanner > 0) return;
        OnNext();
        _secondUntilNextBanner = ChangePageTime;
    }
    void TurnTo(int index)
    {
        constexpr float turnTime = 0.35f;
        // Adding the count keeps the remainder from being negative: of 5 pages, -1 leads to 4, and
        // 5 leads to 0.
        if (Count() > 0) Scroller->ScrollTo((index + Count()) % Count(), turnTime);
    }

    float _secondUntilNextBanner = 0;
};

}
