/*
 * Shows a long row of items with a small pool of cells. SetCount runs Initialize once; after that
 * each Update turns the scroll position into the first item in view, grows the pool to cover the
 * view and gives each cell an item and a place. A cell is filled again only if its item changed,
 * it was hidden or Refresh asked for it.
 */
#include "engine/ui/cell_view.h"

#include <cmath>

#include "engine/object/world.h"
#include "engine/ui/rectangle.h"

namespace engine {

FIELDS(CellBase)
FIELDS(CellViewBase, _cellInterval, _scrollOffset, _loop, CellContainer)

bool CellBase::IsVisible() const { return Self().IsActiveSelf(); }
void CellBase::SetVisible(bool visible) { Self().SetActive(visible); }

// The middle of the view is 0.5: in a view 400 wide, 0.75 gives an x of 100.
void CellBase::UpdatePosition(float position)
{
    const auto rectangle = Get<Rectangle>();
    const auto* view = rectangle ? rectangle->Above() : nullptr;
    if (view) rectangle->SetAnchoredPosition({(position - 0.5f) * view->Width(), rectangle->AnchoredPosition().y});
}

void CellViewBase::SetCount(int count)
{
    // The flag is set before the call, so an Initialize that sets contents itself doesn't run
    // again.
    if (!std::exchange(_initialized, true)) Initialize();
    _count = count;
    Refresh();
}

void CellViewBase::Refresh() { Update(_position, true); }
void CellViewBase::UpdatePosition(float position) { Update(position, false); }

Ref<CellBase> CellViewBase::FindCell(int index) const
{
    for (const auto& cell : _pool) {
        // A hidden cell keeps its last index, so the index alone proves nothing.
        if (cell && cell->_index == index && cell->IsVisible()) return cell;
    }
    return {};
}

void CellViewBase::Grow(int cells)
{
    const auto original = CellTemplate();
    if (!original) return;
    auto& parent = CellContainer ? *CellContainer : Self();
    while (static_cast<int>(_pool.size()) < cells) {
        const auto cell = World::Current().Clone(*original, &parent).Get<CellBase>();
        if (!cell) throw InvalidOperationException(original->Name() + " is no cell");
        Prepare(*cell);
        cell->Initialize();
        cell->SetVisible(false);
        _pool.push_back(cell);
    }
}

void CellViewBase::Update(float position, bool withContents)
{
    _position = position;
    if (_cellInterval <= 0) return;
    // The first cell is the first whose place lies within the view.
    const float before = position - _scrollOffset / _cellInterval;
    // With an interval of 0.2, an offset of 0.5 and position 3, before is 0.5, so item 1 comes
    // first at place 0.1. Five cells cover the view, and item 3 stands at 0.5.
    const int first = static_cast<int>(std::ceil(before));
    const float firstPlace = (static_cast<float>(first) - before) * _cellInterval;
    Grow(static_cast<int>(std::ceil((1 - firstPlace) / _cellInterval)));

    const int cells = static_cast<int>(_pool.size());
    // The remainder of a negative number is negative in C++; adding count turns -1 of 5 into 4.
    const auto wrapped = [](int value, int count) { return ((value % count) + count) % count; };
    for (int i = 0; i < cells; ++i) {
        const float place = firstPlace + static_cast<float>(i) * _cellInterval;
        // A cell keeps its item as long as that is in view.
        const auto& cell = _pool[static_cast<std::size_t>(wrapped(first + i, cells))];
        if (!cell) continue;
        const int index = _loop && _count > 0 ? wrapped(first + i, _count) : first + i;
        if (index < 0 || index >= _count || place > 1) {
            cell->SetVisible(false);
            continue;
        }
        if (withContents || cell->_index != index || !cell->IsVisible()) {
            cell->_index = index;
            cell->SetVisible(true);
            Fill(*cell, index);
        }
        cell->UpdatePosition(place);
    }
}

}
