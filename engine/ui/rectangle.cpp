/*
 * Works out a rectangle's size and the place of its pivot, and writes the latter to
 * place.position. Layout comes in through Settle, which goes by the anchors, or ArrangeFrom, which
 * is told corner and size; both write through Move. _put holds the position last written, shift
 * included, so a difference from place.position is somebody else's move, which TakeMoves adds to
 * _anchoredPosition before the anchors place it anew.
 */
#include "engine/ui/rectangle.h"

#include <algorithm>

#include "engine/ui/canvas_group.h"
#include "engine/ui/layout.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/mask.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selectable.h"
#include "engine/ui/ui_canvas.h"

namespace engine {

FIELDS(Rectangle, _lowerAnchor, _upperAnchor, _pivot, _anchoredPosition, _sizeOffset)

namespace {

Vector2 Between(Vector2 from, Vector2 to, Vector2 share) { return from + (to - from) * share; }

}

const Rectangle::Parts& Rectangle::On() const
{
    // Goes on from the first component not yet looked at, so it relies on the list growing at its
    // end and the pointers staying valid.
    const auto& components = Self().Components();
    for (; _parts.known < components.size(); ++_parts.known) {
        auto* one = components[_parts.known].get();
        if (auto* graphic = dynamic_cast<Graphic*>(one)) {
            _parts.graphics.push_back(graphic);
            if (auto* selectable = dynamic_cast<Selectable*>(one)) _parts.selectable = selectable;
            _parts.cuts |= dynamic_cast<ScrollView*>(one) != nullptr;
        } else if (auto* layout = dynamic_cast<LayoutGroup*>(one)) {
            _parts.layout = layout;
        } else if (auto* canvas = dynamic_cast<UICanvas*>(one)) {
            _parts.canvas = canvas;
        } else if (auto* fitter = dynamic_cast<ContentFitter*>(one)) {
            _parts.fitter = fitter;
        } else if (auto* item = dynamic_cast<LayoutItem*>(one)) {
            _parts.item = item;
        } else if (auto* group = dynamic_cast<CanvasGroup*>(one)) {
            _parts.group = group;
        } else if (dynamic_cast<Mask*>(one)) {
            _parts.cuts = true;
        }
    }
    return _parts;
}

Rectangle* Rectangle::Above() const
{
    for (auto* at = Self().Parent(); at; at = at->Parent()) {
        if (const auto found = at->Get<Rectangle>()) return found.Get();
    }
    return nullptr;
}

// ---- Size and place ----

Vector2 Rectangle::Size() const
{
    // An arranged size is the one last given. Otherwise it is reckoned afresh up the tree: anchors
    // 0.25 and 0.75 in a space of 400 with an offset of -20 give 180.
    if (_isArranged) return _size;
    const auto* above = Above();
    const Vector2 space = above ? above->Size() : Layout::SpaceOf(*this);
    return space * (_upperAnchor - _lowerAnchor) + _sizeOffset;
}

Rect Rectangle::Area() const
{
    const Vector2 size = Size();
    return {-_pivot.x * size.x, -_pivot.y * size.y, size.x, size.y};
}

Vector2 Rectangle::AnchorPoint(Vector2 space, Vector2 parentPivot) const
{
    // With both anchors at 1, a parent 400 wide and its pivot at 0.5, this is 200: the parent's
    // right edge, seen from its pivot.
    return space * (Between(_lowerAnchor, _upperAnchor, _pivot) - parentPivot);
}

Vector2 Rectangle::AnchorPoint() const
{
    const auto* above = Above();
    return above ? AnchorPoint(above->Size(), above->_pivot) : AnchorPoint(Layout::SpaceOf(*this), {0, 0});
}

// Adds to the anchored position what others did to place.position.
void Rectangle::TakeMoves(Vector2 anchorPoint)
{
    const Vector2 now(Self().place.position);
    if (!_isPut || now == _put) return;
    const bool isElsewhere = _putIn != Self().Parent();
    // Under the same parent the difference is enough, since the shift is in both positions. Under
    // another one _put belongs to a different space, so the position is read anew from the anchor
    // point, without the shift.
    _anchoredPosition = isElsewhere ? now - _shift - anchorPoint : _anchoredPosition + (now - _put);
    _put = now;
}

void Rectangle::SetShift(Vector2 shift)
{
    const Vector2 way = shift - std::exchange(_shift, shift);
    // _put goes along, or TakeMoves would take the shift for somebody's move.
    _put += way;
    Self().place.position += way;
}

void Rectangle::Move(Vector2 to)
{
    to += _shift;
    _putIn = Self().Parent();
    if (_isPut && to == _put) return;
    _isPut = true;
    _put = to;
    Self().place.position.x = to.x;
    Self().place.position.y = to.y;
}

void Rectangle::Settle(Vector2 space, Vector2 parentPivot)
{
    const Vector2 anchorPoint = AnchorPoint(space, parentPivot);
    // Must come before Move, which overwrites place.position when the target has changed.
    TakeMoves(anchorPoint);
    _isArranged = false;
    _size = space * (_upperAnchor - _lowerAnchor) + _sizeOffset;
    Move(anchorPoint + _anchoredPosition);
}

void Rectangle::ArrangeFrom(Vector2 corner, Vector2 size, Vector2 parentSize, Vector2 parentPivot)
{
    // From the parent's lower left corner to its pivot: corner 10, size 100 and pivot 0.5 in a
    // parent 400 wide with pivot 0.5 give 10 + 50 - 200 = -140.
    const Vector2 to = corner + size * _pivot - parentSize * parentPivot;
    _isArranged = true;
    _size = size;
    if (_isPut && _putIn == Self().Parent() && to + _shift == _put) return;  // what others did to it since stays
    // Makes Move write even if the same numbers come up under a new parent.
    _isPut = false;
    Move(to);
    // Kept in step with the arranged place, so that AnchoredPosition answers for it too.
    _anchoredPosition = to - AnchorPoint(parentSize, parentPivot);
}

Vector2 Rectangle::AnchoredPosition() const
{
    const Vector2 now(Self().place.position);
    if (!_isPut || now == _put) return _anchoredPosition;
    // The same reckoning as in TakeMoves, but nothing is stored.
    return _putIn == Self().Parent() ? _anchoredPosition + (now - _put) : now - _shift - AnchorPoint();
}

void Rectangle::SetAnchoredPosition(Vector2 position)
{
    _anchoredPosition = position;
    // Without this, Move would return early on an unchanged target and leave somebody's own move
    // standing.
    _isPut = false;
    Move(AnchorPoint() + position);
}

void Rectangle::SetSizeOffset(Vector2 offset)
{
    if (offset == _sizeOffset) return;
    _sizeOffset = offset;
    Layout::Current().Changed();
}

void Rectangle::SetAnchors(Vector2 lower, Vector2 upper)
{
    // Has to happen while the old anchors still hold, because under a new parent the position is
    // measured from their point.
    TakeMoves(AnchorPoint());
    _lowerAnchor = lower;
    _upperAnchor = upper;
    SetAnchoredPosition(_anchoredPosition);
    Layout::Current().Changed();
}

void Rectangle::SetPivot(Vector2 pivot)
{
    TakeMoves(AnchorPoint());
    _pivot = pivot;
    SetAnchoredPosition(_anchoredPosition);
    Layout::Current().Changed();
}

void Rectangle::SetSize(Vector2 size)
{
    SetWidth(size.x);
    SetHeight(size.y);
}

void Rectangle::SetWidth(float width)
{
    // Both anchors fold into the point that the pivot hangs from, so the pivot stays: 0.2 and 0.8
    // with pivot 0.5 become 0.5. The offset is then the whole width.
    const float anchor = _lowerAnchor.x + (_upperAnchor.x - _lowerAnchor.x) * _pivot.x;
    _lowerAnchor.x = _upperAnchor.x = anchor;
    SetSizeOffset({width, _sizeOffset.y});
}

void Rectangle::SetHeight(float height)
{
    const float anchor = _lowerAnchor.y + (_upperAnchor.y - _lowerAnchor.y) * _pivot.y;
    _lowerAnchor.y = _upperAnchor.y = anchor;
    SetSizeOffset({_sizeOffset.x, height});
}

// ---- On the screen ----

Vector2 Rectangle::ToScreen(Vector2 local) const
{
    return Vector2(Self().place.ToWorld(local)) * Layout::PixelsPerUnit(*this);
}

Vector2 Rectangle::ToLocal(Vector2 screenPoint) const
{
    return Vector2(Self().place.ToLocal(screenPoint / Layout::PixelsPerUnit(*this)));
}

bool Rectangle::Contains(Vector2 screenPoint) const { return Area().Contains(ToLocal(screenPoint)); }

Rect Rectangle::ScreenArea() const
{
    const Rect area = Area();
    // Once the rectangle is turned, any corner can be the outermost.
    const Vector2 corners[] = {ToScreen({area.x, area.y}), ToScreen({area.XMax(), area.y}),
                               ToScreen({area.x, area.YMax()}), ToScreen({area.XMax(), area.YMax()})};
    const auto [left, right] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
    const auto [bottom, top] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
    return {left, bottom, right - left, top - bottom};
}

// ---- Life ----

void Rectangle::OnCreate()
{
    // A position set before creation stays.
    if (!_isPut) Move(AnchorPoint() + _anchoredPosition);
}

void Rectangle::OnEnable() { Layout::Current().TreeChanged(); }
void Rectangle::OnDisable() { Layout::Current().TreeChanged(); }
void Rectangle::OnTreeChange() { Layout::Current().TreeChanged(); }

}
