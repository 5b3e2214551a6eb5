/*
 * Enters colliders into the physics while they are enabled, and ties each to its nearest body. A
 * change of that body marks the physics as stale. Box and sphere work out their own shapes from
 * fields and scale.
 */
#include "engine/physics/collider.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/physics.h"

namespace engine {

FIELDS(Collider, isTrigger)
FIELDS(BoxCollider, BASE(Collider), center, size)
FIELDS(SphereCollider, BASE(Collider), center, radius)

Box Collider::Bounds() const
{
    const Shape shape = Pose();
    return {shape.center, shape.Extents() * 2};
}

void Collider::OnEnable()
{
    ++_starts;
    _body = GetInParent<Body>();
    Physics::Instance().Enter(*this);
}

void Collider::OnDisable() { Physics::Instance().Leave(*this); }

void Collider::OnTreeChange()
{
    const auto body = GetInParent<Body>();
    // A disabled one can skip this, as OnEnable looks for the body anew.
    if (!IsActiveAndEnabled() || body == _body) return;
    _body = body;
    Physics::Instance()._isStale = true;
}

Shape BoxCollider::Form(const Vector3& position, const Quaternion& rotation, const Vector3& scale) const
{
    // A mirrored scale makes a half negative, hence the abs: size 2 at scale -3 gives -3, then 3.
    const Vector3 half = size * scale * 0.5f;
    return Shape::Of(position + rotation * (center * scale), {std::abs(half.x), std::abs(half.y), std::abs(half.z)},
                     rotation);
}

Shape SphereCollider::Form(const Vector3& position, const Quaternion& rotation, const Vector3& scale) const
{
    // Radius 0.5 at scale (1, -4, 2) gives 2.
    const float largest = std::max({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)});
    return Shape::Ball(position + rotation * (center * scale), std::abs(radius) * largest);
}

}
