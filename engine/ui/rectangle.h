#pragma once

#include "engine/object/entity.h"

namespace engine {

class CanvasGroup;
class ContentFitter;
class Graphic;
class LayoutGroup;
class LayoutItem;
class Selectable;
class UICanvas;

// The place of a screen object: a rectangle within that of its parent. Lengths are units of the design, y points up.
//
// Two anchors say where its edges hang, as shares of the parent from its lower left corner. Where they coincide, the
// rectangle has a size of its own; where they differ, it stretches with the parent. The pivot is the point of the
// rectangle that `place.position` puts, relative to the parent's pivot, and around which it turns and scales.
//
// A template says it shorter, see content/README.md: "dock": "top", "height": 96, "margin": 16.
class Rectangle final : public Component {
public:
    Vector2 Size() const;
    float Width() const { return Size().x; }
    float Height() const { return Size().y; }
    Rect Area() const;  // from the pivot: the lower left corner and the size

    // Gives it a size of its own, whatever the parent does, and leaves the pivot where it is.
    void SetSize(Vector2 size);
    void SetWidth(float width);
    void SetHeight(float height);

    Vector2 LowerAnchor() const { return _lowerAnchor; }
    Vector2 UpperAnchor() const { return _upperAnchor; }
    void SetAnchors(Vector2 lower, Vector2 upper);
    Vector2 Pivot() const { return _pivot; }
    void SetPivot(Vector2 pivot);

    // From the anchors' point of the parent to the pivot. Whoever moves place.position moves this as well.
    Vector2 AnchoredPosition() const;
    void SetAnchoredPosition(Vector2 position);

    // Where a motion holds it at the moment, counted from where it belongs. Layout leaves that alone.
    void SetShift(Vector2 shift);
    Vector2 Shift() const { return _shift; }

    // What the size has beyond the distance of the anchors.
    Vector2 SizeOffset() const { return _sizeOffset; }
    void SetSizeOffset(Vector2 offset);

    // ---- On the screen: pixels from its lower left corner ----

    Rect ScreenArea() const;  // the upright rectangle around it
    bool Contains(Vector2 screenPoint) const;
    Vector2 ToLocal(Vector2 screenPoint) const;  // from the pivot
    Vector2 ToScreen(Vector2 localPoint) const;

    // ---- For layout, drawing and input ----

    // What on its object matters to them, found once.
    struct Parts {
        std::vector<Graphic*> graphics;
        LayoutGroup* layout = nullptr;
        ContentFitter* fitter = nullptr;
        LayoutItem* item = nullptr;
        CanvasGroup* group = nullptr;
        Selectable* selectable = nullptr;
        bool cuts = false;  // off what is below it
        UICanvas* canvas = nullptr;
        std::size_t known = 0;  // components looked at
    };
    const Parts& On() const;
    Rectangle* Above() const;  // the nearest rectangle above it in the tree
    void ArrangeFrom(Vector2 corner, Vector2 size, Vector2 parentSize, Vector2 parentPivot);  // its lower left corner
    void Settle(Vector2 space, Vector2 parentPivot);                                          // by its anchors
    Vector2 SettledSize() const { return _size; }

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnTreeChange() override;

    void Move(Vector2 to);
    void TakeMoves(Vector2 anchorPoint);
    Vector2 AnchorPoint(Vector2 space, Vector2 parentPivot) const;
    Vector2 AnchorPoint() const;

    Vector2 _lowerAnchor{0, 0};
    Vector2 _upperAnchor{1, 1};
    Vector2 _pivot{0.5f, 0.5f};
    Vector2 _anchoredPosition;
    Vector2 _sizeOffset;

    Vector2 _shift;
    Vector2 _put;  // where place.position was set last; what differs is somebody's own move
    Entity* _putIn = nullptr;
    bool _isPut = false;
    bool _isArranged = false;  // by a layout above, which says the size
    Vector2 _size;             // as the last layout found it
    mutable Parts _parts;
};

}
