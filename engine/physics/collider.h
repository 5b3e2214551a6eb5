#pragma once

#include "engine/object/entity.h"
#include "engine/physics/shape.h"

namespace engine {

class Body;
enum class TouchPhase : std::uint8_t { Enter, Stay, Exit };

// The space that an object takes, as long as it is switched on. Fields may change at any time; others find the change
// in the next physics step, or as soon as the collider's body moves.
class Collider : public Component {
public:
    bool isTrigger = false;  // it tells of touches

    Shape Pose() const { return PoseAt(Place().WorldPosition()); }
    Shape PoseAt(const Vector3& position) const { return PoseAt(position, Place().WorldRotation()); }
    Shape PoseAt(const Vector3& position, const Quaternion& rotation) const
    {
        return Form(position, rotation, Place().WorldScale());
    }
    Box Bounds() const;
    Vector3 ClosestPoint(const Vector3& point) const { return Pose().Closest(point); }
    Ref<Body> AttachedBody() const { return _body; }  // the nearest, on its object or above

protected:
    // Its shape if its object stood there.
    virtual Shape Form(const Vector3& position, const Quaternion& rotation, const Vector3& scale) const = 0;

    void OnEnable() final;
    void OnDisable() final;
    void OnTreeChange() final;

private:
    friend class Body;
    friend class Physics;
    static constexpr int nowhere = -1;

    Ref<Body> _body;
    int _layer = nowhere;  // where the physics keeps it, and at which place there
    std::uint32_t _place = 0;
    std::uint32_t _starts = 0;  // a new start is a new touch
};

class BoxCollider final : public Collider {
public:
    Vector3 center;
    Vector3 size{1, 1, 1};

protected:
    Shape Form(const Vector3& position, const Quaternion& rotation, const Vector3& scale) const override;
};

class SphereCollider final : public Collider {
public:
    Vector3 center;
    float radius = 0.5f;  // grows with the largest side of the object's scale

protected:
    Shape Form(const Vector3& position, const Quaternion& rotation, const Vector3& scale) const override;
};

}
