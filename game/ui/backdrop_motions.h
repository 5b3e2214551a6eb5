#pragma once

#include "engine/ui/image.h"
#include "engine/ui/rectangle.h"
#include "framework/app/behaviour.h"

// What moves behind the menus, as long as it is there.
namespace Orvane {

// Moves a row of tiles to the right. One that has left the area joins again at the other end. Tiles and area have their
// pivot at the left.
class CommonBg : public BrindleBehaviour {
protected:
    void OnUpdate() override;

private:
    std::vector<Ref<Rectangle>> _children;
    float _speed = 0;  // units a second
    Ref<Rectangle> _thisRect;
};

// Moves a picture that repeats within its image, by shares of the picture a second.
class PictureScroller : public BrindleBehaviour {
protected:
    PictureScroller(float speed, Vector2 way) : _scrollValue(speed), _way(way) {}
    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    void ShowFrom(Vector2 offset);

    Ref<Image> _targetMaterial;
    float _scrollValue;
    Vector2 _offset;  // y points up
    Vector2 _way;
};

// Up and across, as a pattern of mascots does.
class MascotScroller : public PictureScroller {
public:
    MascotScroller() : PictureScroller(-0.1f, {1, 1}) {}
};

class LineMove : public PictureScroller {
public:
    LineMove() : PictureScroller(2, {1, 0}) {}
};

// Turns its object about the upright axis.
class Rotate : public BrindleBehaviour {
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    Vector3 angle;
};

}
