#pragma once

#include <optional>

#include "engine/core/color.h"
#include "engine/core/geometry.h"
#include "engine/object/component.h"

namespace engine {

class Painter;
class Rectangle;

// Something that is drawn within its object's rectangle, before the object's children. Several on one object are drawn
// in the order of its components. Whoever needs to draw what no widget does derives from this.
class Graphic : public Component {
public:
    virtual engine::Color Color() const { return _color.value_or(engine::Color::White); }
    virtual void SetColor(const engine::Color& color) { _color = color; }
    float Alpha() const { return Color().a; }
    void SetAlpha(float alpha) { SetColor(Color().WithAlpha(alpha)); }

    // Whether it keeps fingers from what lies below.
    virtual bool CatchesTouches() const { return _touch; }
    void SetCatchesTouches(bool catches) { _touch = catches; }

    // `area` is the rectangle, in units from its pivot; the painter's y points down.
    virtual void Draw(Painter& painter, const Rect& area) = 0;

    // The size that it needs for its content; 0 where it takes what it gets. A width of 0 is free.
    virtual Vector2 WantedSize(float width);

    Rectangle& Frame() const;

protected:
    void NeedsLayout() const;  // its wanted size has changed

    std::optional<engine::Color> _color;
    bool _touch = true;
};

}
