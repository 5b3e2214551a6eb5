/*
 * Keeps just enough clones of a template to cover what the scroll view shows, and moves them from
 * item to item. ShowRows and Refresh only forget which item each clone stands for; the next late
 * update finds the items in view, frees the clones outside, and fills one for each item that has
 * none. Arrange then places the clones by their index, in the layout pass, while WantedSize counts
 * all items so that the scroll view knows the full length.
 */
#include "engine/ui/list_view.h"

#include <algorithm>
#include <cmath>

#include "engine/object/world.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"

namespace engine {

FIELDS(ListView, BASE(LayoutGroup), _row)

void ListView::ShowRows(int count, Fill fill)
{
    _count = count;
    _fill = std::move(fill);
    Refresh();
}

void ListView::Refresh()
{
    // An index of -1 makes OnLateUpdate fill the row again, even if it stays in view.
    for (auto& shown : _shown) shown.index = -1;
    _isNew = true;
    Changed();
}

// ---- Which rows there are ----

void ListView::OnLateUpdate()
{
    if (!_fill) return;
    if (std::exchange(_isNew, false)) {  // its place may never have been settled
        auto* top = Self().Get<Rectangle>().Get();
        while (auto* above = top->Above()) top = above;
        // From the very top, as the part in view depends on the sizes of everything above the
        // list.
        RebuildLayout(*top);
    }
    const auto [first, end] = InView();
    std::vector<bool> isThere(static_cast<std::size_t>(end - first));
    for (auto& shown : _shown) {
        // Rows out of view are freed before any is asked for, so they are used again instead of
        // new clones.
        if (shown.index < first || shown.index >= end) shown.index = -1;
        if (shown.index >= 0) isThere[static_cast<std::size_t>(shown.index - first)] = true;
    }
    for (int index = first; index < end; ++index) {
        if (isThere[static_cast<std::size_t>(index - first)]) continue;
        auto& shown = Free();
        shown.index = index;
        shown.row->SetActive(true);
        // The row has another index now and has to be placed anew.
        Changed();
        _fill(*shown.row, index);
    }
    for (const auto& shown : _shown) {
        // Only now, so a row that changes its item is not switched off and on in between.
        if (shown.index < 0) shown.row->SetActive(false);
    }
}

ListView::Shown& ListView::Free()
{
    const auto free = std::ranges::find(_shown, -1, &Shown::index);
    if (free != _shown.end()) return *free;
    return _shown.emplace_back(Shown{.row = &World::Current().Clone(*_row, &Self())});
}

std::pair<int, int> ListView::InView() const
{
    const auto view = GetInParent<ScrollView>();
    // Without a scroll view every item gets a row.
    if (!view) return {0, _count};
    const auto& own = *Self().Get<Rectangle>();
    const auto& frame = *view->Get<Rectangle>();
    const Rect seen = frame.Area(), area = own.Area();
    const auto fromTop = [&](float y) {
        // Goes by way of the screen, because list and view have different coordinates; the result
        // is the depth below the first row's upper edge.
        return area.y + area.height - own.ToLocal(frame.ToScreen({seen.x, y})).y - _top;
    };
    const auto grid = GridIn(own.Width());
    const float step = grid.cell.y + _spacing;
    const auto lineAt = [&](float depth) { return static_cast<int>(std::floor(std::max(0.0f, depth) / step)); };
    const int first = std::min(_count, lineAt(fromTop(seen.y + seen.height)) * grid.columns);
    const float bottom = fromTop(seen.y);
    const int end = bottom < 0 ? first : std::min(_count, (lineAt(bottom) + 1) * grid.columns);
    return {first, std::max(first, end)};
}

// ---- Where they are ----

ListView::Grid ListView::GridIn(float width) const
{
    const auto& row = *_row->Get<Rectangle>();
    const float room = width - Padding().x;
    Grid grid{.cell = engine::WantedSize(row, room)};
    // The height goes into a divisor in InView.
    grid.cell.y = std::max(1.0f, grid.cell.y);
    if (row.LowerAnchor().x != row.UpperAnchor().x) {
        grid.cell.x = room;
    } else {
        grid.columns = std::max(1, static_cast<int>((room + _spacing + 0.01f) / (grid.cell.x + _spacing)));
    }
    return grid;
}

Vector2 ListView::LengthOf(const Grid& grid) const
{
    const int lines = (_count + grid.columns - 1) / grid.columns, columns = std::min(_count, grid.columns);
    // Clamped for the empty list, where the gap alone would give a negative length.
    const auto length = [&](int cells, float size) { return std::max(0.0f, (size + _spacing) * cells - _spacing); };
    return Vector2{length(columns, grid.cell.x), length(lines, grid.cell.y)} + Padding();
}

Vector2 ListView::WantedSize(float width) const { return _row ? LengthOf(GridIn(width)) : Padding(); }

void ListView::Arrange(Vector2 size) const
{
    if (!_row) return;
    const auto grid = GridIn(size.x);
    const Vector2 step = grid.cell + Vector2{_spacing, _spacing};
    const Vector2 start{_left + (size.x - LengthOf(grid).x) * _alignment.x, _top};
    for (const auto& shown : _shown) {
        if (shown.index < 0 || !shown.row) continue;
        // Placed by index, not by the order of the children, since clones change their items.
        const Vector2 place{static_cast<float>(shown.index % grid.columns),
                            static_cast<float>(shown.index / grid.columns)};
        Put(*shown.row->Get<Rectangle>(), start + step * place, grid.cell, size);
    }
}

}
