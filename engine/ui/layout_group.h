#pragma once

#include "engine/ui/rectangle.h"

namespace engine {

// Puts the children of its object in order. Switched off, it leaves all as it is.
class LayoutGroup : public Component {
public:
    float Spacing() const { return _spacing; }
    void SetSpacing(float spacing);
    void SetPadding(float left, float top, float right, float bottom);
    void SetAlignment(Vector2 alignment);  // where all lie in the space left over: (0, 0) lower left, (0.5, 1) top

    virtual Vector2 WantedSize(float width) const = 0;  // with the padding; a width of 0 is free
    virtual void Arrange(Vector2 size) const = 0;
    bool Arranges(const Rectangle& child) const;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void Changed() const;

    std::vector<Rectangle*> Children() const;  // in order
    Vector2 Padding() const { return {_left + _right, _top + _bottom}; }
    void Put(Rectangle& child, Vector2 fromUpperLeft, Vector2 size, Vector2 ownSize) const;

    float _spacing = 0;
    float _left = 0;
    float _top = 0;
    float _right = 0;
    float _bottom = 0;
    Vector2 _alignment{0, 1};
};

// A row or a column. Along it, each child has its own size or what its content wants, and those with a LayoutItem that
// grows share what is left. Across, a child without a size of its own fills the room.
class LinearLayout : public LayoutGroup {
public:
    Vector2 WantedSize(float width) const override;
    void Arrange(Vector2 size) const override;

protected:
    explicit LinearLayout(bool isColumn) : _isColumn(isColumn) {}

private:
    bool _isColumn;
};

class HorizontalLayout final : public LinearLayout {
public:
    HorizontalLayout() : LinearLayout(false) {}
};

class VerticalLayout final : public LinearLayout {
public:
    VerticalLayout() : LinearLayout(true) {}
};

// Cells of one size, row by row from the upper left.
class GridLayout final : public LayoutGroup {
public:
    void SetCellSize(Vector2 size);

    Vector2 WantedSize(float width) const override;
    void Arrange(Vector2 size) const override;

private:
    int ColumnsIn(float width) const;

    Vector2 _cell{100, 100};
};

// Gives its object the size that its content wants, on the chosen axes.
class ContentFitter final : public Component {
public:
    void SetAxes(bool horizontal, bool vertical);
    bool IsHorizontal() const { return _horizontal; }
    bool IsVertical() const { return _vertical; }
    void Fit(Rectangle& rectangle) const;

private:
    bool _horizontal = false;
    bool _vertical = true;
};

// What a child says to the layout above it.
class LayoutItem final : public Component {
public:
    float Grow() const { return _grow; }  // its share of what is left over
    void SetGrow(float share);
    bool IsIgnored() const { return _ignored; }  // it is where its anchors say

private:
    float _grow = 0;
    bool _ignored = false;
};

}
