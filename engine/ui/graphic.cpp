/*
 * Supplies the defaults for graphics: a rectangle added on demand, no wanted size, and the
 * layout's change notice.
 */
#include "engine/ui/graphic.h"

#include "engine/ui/layout.h"
#include "engine/ui/rectangle.h"

namespace engine {

FIELDS(Graphic, _color, _touch)

Rectangle& Graphic::Frame() const { return *Self().GetOrAdd<Rectangle>(); }
Vector2 Graphic::WantedSize(float) { return {}; }
void Graphic::NeedsLayout() const { Layout::Current().Changed(); }

}
