#pragma once

#include "engine/physics/collider.h"

namespace engine {

constexpr float physicsStep = 0.02f;  // seconds

// What moves as a whole: its object with everything below. Whatever moves during a physics step has one, and others
// find it where it is at that moment, however it was moved.
class Body final : public Component {
public:
    bool isKinematic = true;     // moved by code alone; else also by velocity and gravity, in steps without a MoveTo
    bool useGravity = false;     // on a kinematic one it is a note for who moves it
    bool keepsHeight = false;    // neither MoveTo nor velocity change its y
    bool keepsRotation = false;  // TurnTo doesn't turn it
    Vector3 velocity;            // units a second

    // In a physics step: at once, with the way divided by the step as velocity until the end of the next one.
    void MoveTo(const Vector3& position);
    void TurnTo(const Quaternion& rotation);
    void PlaceAt(const Vector3& position);  // a leap without velocity, which nobody sees it fly

    // From where it is to where it is drawn: steps are fewer than frames, so it glides between its last two places.
    Vector3 Lag() const;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnTreeChange() override;

private:
    friend class Physics;
    void Shift(const Vector3& from, const Vector3& to);
    void Leap(const Vector3& way);
    void Fly();  // a step by velocity and gravity
    void FindAbove();
    bool IsWhereSeen() const
    {
        const auto& place = Place();
        return place.position == _position && place.rotation == _rotation && place.scale == _scale;
    }
    void See() { _position = Place().position, _rotation = Place().rotation, _scale = Place().scale; }

    Ref<Body> _above;                   // that carries it
    std::vector<Collider*> _colliders;  // what it carries; good within a physics step
    std::vector<Body*> _carried;
    Vector3 _position, _scale;  // its transform as the physics knows it
    Quaternion _rotation;
    std::optional<Vector3> _start;  // where the step found it; none if it came later
    Vector3 _way;                   // of the last step
    bool _hasMoved = false;
};

}
