/*
 * Moves bodies and keeps the physics in line with their transforms. MoveTo and PlaceAt both end in
 * Shift, which tells the physics of the way only within a step and while its picture is current.
 * Enabling or a tree change looks up the body above anew.
 */
#include "engine/physics/body.h"

#include "engine/physics/physics.h"

namespace engine {

FIELDS(Body, isKinematic, useGravity, keepsHeight, keepsRotation, velocity)

void Body::MoveTo(const Vector3& position)
{
    const Vector3 from = Place().WorldPosition();
    const Vector3 to(position.x, keepsHeight ? from.y : position.y, position.z);
    velocity = (to - from) / physicsStep;
    _hasMoved = true;
    Shift(from, to);
}

void Body::TurnTo(const Quaternion& rotation)
{
    if (!keepsRotation) Place().SetWorldRotation(rotation);
}

void Body::PlaceAt(const Vector3& position)
{
    const Vector3 from = Place().WorldPosition();
    velocity = {};
    _way = {};
    Shift(from, position);
    if (Physics::Instance()._isInStep) Leap(position - from);
}

void Body::Shift(const Vector3& from, const Vector3& to)
{
    auto& physics = Physics::Instance();
    // Must be asked before the transform changes, as IsWhereSeen compares it with what See last
    // stored.
    const bool isKnown = physics._isInStep && !physics._isStale && IsWhereSeen();
    Place().SetWorldPosition(to);
    if (!isKnown) return;  // the next question finds it
    See();
    physics.Shift(*this, to - from);
}

// The starting point moves along, here and in all carried bodies, so the distance from start to
// place stays as it was.
void Body::Leap(const Vector3& way)
{
    if (_start) *_start += way;
    for (auto* body : _carried) body->Leap(way);
}

void Body::Fly()
{
    // From rest with gravity.y at -10, velocity.y becomes -0.2 and the body falls 0.004 in this
    // step.
    if (useGravity) velocity += Physics::Instance().gravity * physicsStep;
    if (keepsHeight) velocity.y = 0;
    const Vector3 flight = velocity;
    MoveTo(Place().WorldPosition() + flight * physicsStep);
    velocity = flight;  // not what rounding left of it
}

Vector3 Body::Lag() const { return {}; }

void Body::OnEnable()
{
    FindAbove();
    for (const auto& body : Self().GetAllInChildren<Body>()) body->FindAbove();  // these may be older
    for (const auto& collider : Self().GetAllInChildren<Collider>()) collider->OnTreeChange();
    Physics::Instance().Enter(*this);
}

void Body::OnDisable() { Physics::Instance().Leave(*this); }

void Body::OnTreeChange()
{
    const auto before = _above;
    FindAbove();
    if (IsActiveAndEnabled() && _above != before) Physics::Instance()._isStale = true;
}

// Starts at the parent, as a search from its own object would find this body itself.
void Body::FindAbove() { _above = Self().Parent() ? Self().Parent()->GetInParent<Body>() : Ref<Body>(); }

}
