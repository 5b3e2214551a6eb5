/*
 * Holds a text with its look and shapes it into a block only when somebody measures, draws or
 * touches it. A setter that alters the shape marks both kept blocks as stale and asks for a new
 * layout pass, and the next call of Shape builds the block anew. There are two blocks because the
 * layout measures with a free height while drawing uses the real rectangle; with one block, the
 * two would keep throwing each other's work away.
 */
#include "engine/ui/label.h"

#include <algorithm>
#include <utility>

#include "engine/render/painter.h"
#include "engine/render/theme.h"
#include "engine/ui/layout.h"
#include "engine/ui/rectangle.h"

namespace engine {

FIELDS(Label, BASE(Graphic), _text, _style, _size, _align, _alignDown, _wrap, _readsTags, _showsEnd, _smallest, _inset)

void Label::Changed()
{
    _shown.isFresh = _measured.isFresh = false;
    NeedsLayout();
}

void Label::SetText(std::string text)
{
    if (text == _text) return;
    _text = std::move(text);
    Changed();
}
void Label::SetStyle(std::string style)
{
    if (std::exchange(_style, style) != style) Changed();
}
void Label::SetFontSize(float size)
{
    if (std::exchange(_size, size) != size) Changed();
}
void Label::SetAlignment(Align across)
{
    if (std::exchange(_align, across) != across) Changed();
}
void Label::SetAlignment(Align across, Align down)
{
    if (std::exchange(_alignDown, down) != down) Changed();
    // Reports a change across by itself, so only the other direction is compared here.
    SetAlignment(across);
}
void Label::SetWrap(bool wrap)
{
    if (std::exchange(_wrap, wrap) != wrap) Changed();
}
void Label::SetReadsTags(bool readsTags)
{
    if (std::exchange(_readsTags, readsTags) != readsTags) Changed();
}
// Only Draw looks at this, so no shaped block becomes stale.
void Label::SetShowsEnd(bool showsEnd) { _showsEnd = showsEnd; }
void Label::SetInset(float inset)
{
    if (std::exchange(_inset, inset) != inset) Changed();
}
void Label::SetSmallestSize(float size)
{
    if (std::exchange(_smallest, size) != size) Changed();
}

float Label::FontSize() const { return _size > 0 ? _size : Theme::Instance().StyleOf(_style).size; }

engine::Color Label::Color() const
{
    return _color ? *_color : Theme::Instance().ColorOf(Theme::Instance().StyleOf(_style).text);
}

void Label::SetColor(const engine::Color& color)
{
    // The letters are drawn opaque and faded afterwards, so that a change of opacity alone draws none anew.
    if (!_color || _color->WithAlpha(1) != color.WithAlpha(1)) _shown.isFresh = false;
    _color = color;
}

const TextBlock& Label::Shape(Shaped& as, Vector2 box)
{
    // A block is good for one box only: another width may break the lines elsewhere.
    if (as.isFresh && as.box == box) return as.block;
    TextFormat format;
    format.style = _style;
    if (_size > 0) format.size = _size;
    if (_color) format.color = _color->WithAlpha(1);
    format.box = box;
    format.across = _align;
    format.down = _alignDown;
    format.wrap = _wrap;
    format.tags = _readsTags;
    // A height of 0 means free, as when measuring; there is nothing to shrink into then.
    format.smallest = box.y > 0 ? _smallest : 0;
    as = {TextBlock(_text, format), box, true};
    return as.block;
}

Vector2 Label::WantedSize(float width)
{
    if (_text.empty()) return {};
    // At least 1, since 0 would be read as a free width: with an inset of 12, a width of 200
    // leaves 176, and one of 10 leaves 1.
    const float room = width > 0 ? std::max(1.0f, width - 2 * _inset) : 0;
    return Shape(_measured, {room, 0}).Size() + Vector2{2 * _inset, 0};
}

Rect Label::Inner(const Rect& area) const
{
    return {area.x + _inset, area.y, std::max(1.0f, area.width - 2 * _inset), area.height};
}

Vector2 Label::TextSize() { return Shape(_shown, Inner(Frame().Area()).Size()).Size(); }

std::string Label::LinkAt(Vector2 screenPoint)
{
    const Rect area = Inner(Frame().Area());
    const Vector2 at = Frame().ToLocal(screenPoint);
    // Frame coordinates grow upward, those of the block downward from its upper edge.
    return std::string(Shape(_shown, area.Size()).LinkAt({at.x - area.x, area.YMax() - at.y}));
}

void Label::Draw(Painter& painter, const Rect& area)
{
    if (_text.empty()) return;
    const Rect inner = Inner(area);
    const auto& block = Shape(_shown, inner.Size());
    // A block of 260 in a room of 200 moves 60 to the left, and the clip cuts off its beginning.
    const float beyond = _showsEnd ? std::max(0.0f, block.Size().x - inner.width) : 0;
    if (beyond == 0 && (!_color || _color->a == 1)) return painter.Text(block, inner.Position());
    const auto scope = painter.Keep();
    if (_color) painter.Fade(_color->a);
    if (beyond > 0) painter.Clip(inner);
    painter.Text(block, inner.Position() - Vector2{beyond, 0});
}

}
