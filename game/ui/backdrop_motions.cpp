/*
 * Moves backdrops a little each frame, scaled by the frame time so that the speed doesn't depend
 * on the frame rate.
 */
#include "game/ui/backdrop_motions.h"

#include "engine/rx/time.h"

namespace Orvane {

FIELDS(CommonBg, _children, _speed, _thisRect)
FIELDS(PictureScroller, _targetMaterial, _scrollValue)
FIELDS(MascotScroller, BASE(PictureScroller))
FIELDS(LineMove, BASE(PictureScroller))
FIELDS(Rotate)

void CommonBg::OnUpdate()
{
    for (const auto& tile : _children) {
        float& x = tile->Place().position.x;
        x += _speed * Time().delta;
        // By whole tiles, so that the row stays without gaps.
        if (x >= _thisRect->Width() - tile->Width()) x -= tile->Width() * static_cast<float>(_children.size());
    }
}

void PictureScroller::OnCreate()
{
    const auto part = _targetMaterial->Part();
    // The part counts y the other way, so y is negated here and again in ShowFrom: 0.2 becomes
    // -0.2 and then 0.2.
    _offset = {part.x, -part.y};
    ShowFrom({});
}

void PictureScroller::OnUpdate()
{
    _offset += _way * (_scrollValue * Time().delta);
    ShowFrom(_offset);
}

void PictureScroller::OnDestroy()
{
    // The material may be gone before this object. If not, its part goes back to zero.
    if (_targetMaterial) ShowFrom({});
}

void PictureScroller::ShowFrom(Vector2 offset)
{
    const auto part = _targetMaterial->Part();
    _targetMaterial->SetPart({offset.x, -offset.y, part.width, part.height});
}

// The angles are kept here, as one rotation can be written as several sets of angles and reading
// them back could make them jump.
void Rotate::OnStart() { angle = Place().WorldRotation().EulerAngles(); }

void Rotate::OnUpdate()
{
    angle.y += 100 * Time().delta;
    Place().SetWorldRotation(Quaternion::Euler(angle));
}

}
