#pragma once

#include <cmath>

#include "engine/animation/tween.h"
#include "engine/ui/touch_area.h"

namespace engine {

// Moves a position along a row of items, by a finger or by code: 0 is the first item, 1 the next. Where items loop, the
// position runs on beyond the last one.
class Scroller : public TouchArea {
public:
    float Position() const { return _position; }
    float CircularPosition() const { return Wrapped(_position); }  // within the items
    int ItemCount() const { return _count; }
    void SetItemCount(int count);

    void JumpTo(int index);
    void ScrollTo(int index, float seconds, Ease ease = Ease::OutCubic);

    bool IsDragging() const { return _isDragging; }
    bool IsMoving() const { return _isDragging || _speed != 0 || (_tween && _tween->IsActive()); }

    Stream<float> OnPositionChanged() const { return _moved; }
    Stream<int> OnSelectionChanged() const { return _selected; }  // the item to which it is on its way

    void PointerDown(const PointerEvent& event) override;
    void PointerUp(const PointerEvent& event) override;
    void BeginDrag(const PointerEvent& event) override;
    void Drag(const PointerEvent& event) override;
    void EndDrag(const PointerEvent& event) override;
    bool TakesDrags() const override { return _draggable; }
    bool Follows(Vector2 way) const override { return _vertical == (std::abs(way.y) >= std::abs(way.x)); }

protected:
    void OnUpdate() override;
    void OnDisable() override;

private:
    float Wrapped(float position) const;
    float Along(const PointerEvent& event) const;
    void MoveTo(float position);
    void Settle();

    bool _vertical = false;
    bool _loop = false;
    bool _snap = true;  // it always comes to rest on an item
    bool _inertia = true;
    bool _draggable = true;
    float _itemLength = 0;  // units that a finger moves for one item; 0: the length of this rectangle

    int _count = 0;
    float _position = 0;
    float _speed = 0;  // items in a second
    float _grip = 0;
    float _last = 0;
    bool _isDragging = false;
    Ptr<Tween> _tween;
    Subject<float> _moved;
    Subject<int> _selected;
};

}
