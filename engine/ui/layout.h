#pragma once

#include <vector>

#include "engine/core/geometry.h"

namespace engine {

class Entity;
class Rectangle;

// Settles the size and place of everything on the screen, once a frame between the late updates and the drawing. In a
// frame in which nothing changed there is nothing to do.
class Layout {
public:
    Layout();
    static Layout& Current();

    void Changed() { _changed = true; }
    void TreeChanged() { _changed = _treeChanged = true; }  // something came, went or hangs elsewhere
    void Run();
    void SettleIn(Rectangle& rectangle, Vector2 space, Vector2 pivot);  // with all below, now

    // What is drawn on its own, from the lowest to the uppermost: canvases, and rectangles that hang in no other.
    const std::vector<Rectangle*>& Layers();

    // What a rectangle without another above it hangs in: the screen, in the units of its canvas.
    static Vector2 SpaceOf(const Rectangle& top);
    static float ScaleOf(const Rectangle& top);  // units of the design for each of its own
    static float PixelsPerUnit(const Rectangle& rectangle);

private:
    void Settle(Rectangle& rectangle);
    void SettleChildren(Rectangle& above, const Entity& parent);

    std::vector<Rectangle*> _layers;
    Vector2 _screen;
    bool _changed = true;
    bool _treeChanged = true;
};

// What a rectangle needs: its own size, and where it has none, that of its content. A width of 0 is free.
Vector2 WantedSize(const Rectangle& rectangle, float width);
Vector2 ContentSize(const Rectangle& rectangle, float width);

void RebuildLayout(Rectangle& root);  // for who needs the sizes below it before the frame's end

}
