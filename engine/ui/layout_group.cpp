/*
 * Computes where the children of a row, a column or a grid go, and how much room such a group
 * wants. The layout pass asks WantedSize on the way to a parent's size and calls Arrange once the
 * group's own size is settled; both work on the same list of children, so that measuring and
 * placing agree. Positions are counted from the upper left and turned round in Put. Setters that
 * change something only mark the layout as changed, and the next pass does the work.
 */
#include "engine/ui/layout_group.h"

#include <algorithm>
#include <utility>

#include "engine/ui/layout.h"

namespace engine {

FIELDS(LayoutGroup, _spacing, _left, _top, _right, _bottom, _alignment)
FIELDS(HorizontalLayout, BASE(LayoutGroup))
FIELDS(VerticalLayout, BASE(LayoutGroup))
FIELDS(GridLayout, BASE(LayoutGroup), _cell)
FIELDS(ContentFitter, _horizontal, _vertical)
FIELDS(LayoutItem, _grow, _ignored)

// ---- What all have ----

void LayoutGroup::Changed() const { Layout::Current().Changed(); }
// Switching it on or off changes who places the children, so a new pass is due.
void LayoutGroup::OnEnable() { Changed(); }
void LayoutGroup::OnDisable() { Changed(); }

void LayoutGroup::SetSpacing(float spacing)
{
    if (std::exchange(_spacing, spacing) != spacing) Changed();
}
void LayoutGroup::SetPadding(float left, float top, float right, float bottom)
{
    _left = left, _top = top, _right = right, _bottom = bottom;
    Changed();
}
void LayoutGroup::SetAlignment(Vector2 alignment)
{
    if (std::exchange(_alignment, alignment) != alignment) Changed();
}

bool LayoutGroup::Arranges(const Rectangle& child) const
{
    const auto* item = child.On().item;
    // Without a LayoutItem a child is arranged.
    return !item || !item->IsIgnored();
}

std::vector<Rectangle*> LayoutGroup::Children() const
{
    std::vector<Rectangle*> all;
    all.reserve(Self().Children().size());
    for (const auto* child : Self().Children()) {
        // A template that never woke is measured as well.
        if (!child->IsActiveSelf() || child->IsDestroyed()) continue;
        const auto rectangle = child->Get<Rectangle>();
        if (rectangle && Arranges(*rectangle)) all.push_back(rectangle.Get());
    }
    return all;
}

void LayoutGroup::Put(Rectangle& child, Vector2 fromUpperLeft, Vector2 size, Vector2 ownSize) const
{
    const auto pivot = Self().Get<Rectangle>()->Pivot();
    // Rectangles count from the lower left: in a group 300 high, a child of 50 that lies 20 below
    // the top starts at 300 - 20 - 50 = 230.
    child.ArrangeFrom({fromUpperLeft.x, ownSize.y - fromUpperLeft.y - size.y}, size, ownSize, pivot);
}

// ---- Rows and columns ----

namespace {

// Along the row or column, and across it.
struct Axes {
    bool isColumn;
    float Along(Vector2 v) const { return isColumn ? v.y : v.x; }
    float Across(Vector2 v) const { return isColumn ? v.x : v.y; }
    Vector2 Make(float along, float across) const { return isColumn ? Vector2{across, along} : Vector2{along, across}; }
    // Different anchors across mean that the child has no size of its own there.
    bool Fills(const Rectangle& child) const { return Across(child.LowerAnchor()) != Across(child.UpperAnchor()); }
    bool Stretches(const Rectangle& child) const { return Along(child.LowerAnchor()) != Along(child.UpperAnchor()); }
};

float GrowthOf(const Rectangle& child) { return child.On().item ? child.On().item->Grow() : 0; }

}

Vector2 LinearLayout::WantedSize(float width) const
{
    const Axes axes{_isColumn};
    const auto children = Children();
    // At least 1, because a width of 0 would count as free.
    const float room = width > 0 ? std::max(1.0f, width - Padding().x) : 0;
    float along = 0, across = 0;
    for (const auto* child : children) {
        // In a column the width is known and texts can wrap in it; in a row each child is measured
        // freely.
        const Vector2 wanted = engine::WantedSize(*child, _isColumn ? room : 0);
        along += axes.Along(wanted);
        across = std::max(across, axes.Across(wanted));
    }
    // Three children have two gaps.
    if (!children.empty()) along += _spacing * static_cast<float>(children.size() - 1);
    return axes.Make(along, across) + Padding();
}

void LinearLayout::Arrange(Vector2 size) const
{
    const Axes axes{_isColumn};
    const auto children = Children();
    if (children.empty()) return;
    const Vector2 room = size - Padding();
    std::vector<Vector2> sizes;
    sizes.reserve(children.size());
    float used = _spacing * static_cast<float>(children.size() - 1), growth = 0;
    for (const auto* child : children) {
        sizes.push_back(engine::WantedSize(*child, _isColumn ? room.x : 0));
        // Those that grow share the room alike, whatever they hold.
        if (GrowthOf(*child) > 0 && axes.Stretches(*child)) sizes.back() = axes.Make(0, axes.Across(sizes.back()));
        used += axes.Along(sizes.back());
        growth += GrowthOf(*child);
    }
    // What is left may be negative when the children want more than there is.
    const float left = axes.Along(room) - used;
    const Vector2 fromTop{_alignment.x, 1 - _alignment.y};
    // Where something grows, it takes up the rest, and the row starts at the edge. Otherwise the
    // alignment moves the whole row; its y counts from below, so it is turned round above.
    float at = growth > 0 ? 0 : left * axes.Along(fromTop);
    for (std::size_t i = 0; i < children.size(); ++i) {
        float along = axes.Along(sizes[i]), across = axes.Across(sizes[i]);
        // In a room of 500 with gaps of 10, a child of 100 and two stretching ones that grow by 1
        // and 3: used is 120, left 380, and they get 95 and 285. If the rest is negative, those
        // that grow shrink, but not below 0.
        if (growth > 0) along = std::max(0.0f, along + left * GrowthOf(*children[i]) / growth);
        if (axes.Fills(*children[i])) across = axes.Across(room);
        const float beside = (axes.Across(room) - across) * axes.Across(fromTop);
        Put(*children[i], Vector2{_left, _top} + axes.Make(at, beside), axes.Make(along, across), size);
        at += along + _spacing;
    }
}

// ---- Grids ----

void GridLayout::SetCellSize(Vector2 size)
{
    if (std::exchange(_cell, size) != size) Changed();
}

int GridLayout::ColumnsIn(float width) const
{
    // Each column is counted with a gap, and the last one has none, so one is added: at a width of
    // 320 without padding, cells of 100 and gaps of 10, 330 / 110 gives 3. The small extra keeps
    // rounding from losing a column that just fits.
    const float room = width - Padding().x + _spacing + 0.01f;
    return std::max(1, static_cast<int>(room / std::max(1.0f, _cell.x + _spacing)));
}

Vector2 GridLayout::WantedSize(float width) const
{
    const int count = static_cast<int>(Children().size());
    if (count == 0) return Padding();
    // With a free width all cells stand in one row.
    const int columns = std::min(count, width > 0 ? ColumnsIn(width) : count);
    // Rounded up: 7 cells in 3 columns need 3 rows.
    const int rows = (count + columns - 1) / columns;
    const auto length = [&](int cells, float size) { return size * cells + _spacing * (cells - 1); };
    return Vector2{length(columns, _cell.x), length(rows, _cell.y)} + Padding();
}

void GridLayout::Arrange(Vector2 size) const
{
    const auto children = Children();
    if (children.empty()) return;
    const int columns = ColumnsIn(size.x);
    const Vector2 step{_cell.x + _spacing, _cell.y + _spacing};
    const auto used = WantedSize(size.x);
    // The cells are aligned as one block. With fewer cells than columns the block is narrower, so
    // two cells can stand in the middle of a wide grid.
    const Vector2 start = Vector2{_left, _top} + (size - used) * Vector2{_alignment.x, 1 - _alignment.y};
    for (int i = 0; i < static_cast<int>(children.size()); ++i) {
        // In 3 columns, cell 4 stands in column 1 of row 1, both counted from 0.
        const Vector2 place{static_cast<float>(i % columns), static_cast<float>(i / columns)};
        Put(*children[i], start + step * place, _cell, size);
    }
}

// ---- What stands beside them ----

void ContentFitter::SetAxes(bool horizontal, bool vertical)
{
    _horizontal = horizontal;
    _vertical = vertical;
    Layout::Current().Changed();
}

void ContentFitter::Fit(Rectangle& rectangle) const
{
    // The width comes first, since the height is measured at it.
    if (_horizontal) rectangle.SetWidth(ContentSize(rectangle, 0).x);
    if (_vertical) rectangle.SetHeight(ContentSize(rectangle, rectangle.Size().x).y);
}

void LayoutItem::SetGrow(float share)
{
    _grow = share;
    Layout::Current().Changed();
}

}
