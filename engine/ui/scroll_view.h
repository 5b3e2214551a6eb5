#pragma once

#include <cmath>

#include "engine/ui/touch_area.h"

namespace engine {

class Rectangle;
class Scrollbar;

// Shows a part of its content, which follows the finger, glides on and springs back at its ends. The content is the
// object that the template names, else the one called "Content", else the first child.
class ScrollView : public TouchArea {
public:
    // 0 is the left or the lower end, 1 the right or the top.
    Vector2 NormalizedPosition() const;
    void SetNormalizedPosition(Vector2 position);
    float VerticalPosition() const { return NormalizedPosition().y; }
    void SetVerticalPosition(float position);
    float HorizontalPosition() const { return NormalizedPosition().x; }
    void SetHorizontalPosition(float position);
    void ScrollToTop() { SetVerticalPosition(1); }

    void StopMovement() { _speed = {}; }
    bool IsMoving() const { return _isDragged || _speed != Vector2(); }
    void SetDirections(bool horizontal, bool vertical);
    bool IsHorizontal() const { return _horizontal; }
    bool IsVertical() const { return _vertical; }

    Stream<Vector2> OnScroll() const { return _scrolled; }  // the normalised position, whenever it has changed

    Ref<Rectangle> Content;
    Ref<Rectangle> Viewport;  // none: this object's rectangle
    Ref<Scrollbar> VerticalScrollbar;
    Ref<Scrollbar> HorizontalScrollbar;

    void PointerDown(const PointerEvent& event) override;
    void BeginDrag(const PointerEvent& event) override;
    void Drag(const PointerEvent& event) override;
    void EndDrag(const PointerEvent& event) override;
    bool TakesDrags() const override { return true; }
    bool Follows(Vector2 way) const override { return std::abs(way.x) > std::abs(way.y) ? _horizontal : _vertical; }

protected:
    void OnCreate() override;
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    const Rectangle& View() const;
    Vector2 Corner() const;     // the content's lower left one, from the view's
    Vector2 Room() const;       // how much longer than the view the content is
    Vector2 Overshoot() const;  // how far it was pulled beyond its ends
    void MoveBy(Vector2 way);
    void Tell();

    bool _horizontal = false;
    bool _vertical = true;
    bool _inertia = true;
    bool _elastic = true;
    bool _isDragged = false;
    bool _springs = false;
    Vector2 _speed;  // units in a second
    Vector2 _grip;   // from the finger to the content
    Vector2 _last;
    Vector2 _told{-1, -1};
    Vector2 _toldShare;  // of the content that is in view
    Subject<Vector2> _scrolled;
};

}
