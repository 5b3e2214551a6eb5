#pragma once

#include "game/player/player_part.h"
#include "game/run/lane_movement.h"

namespace engine {
class BoxCollider;
class Body;
}

namespace Orvane {

class DashAndBrake;
class JumpCurveController;

ENUM(MoveLimitedState, None = 0, Front = 1, Rear = 2)

// Where a party is and how it gets on. Along the course it is a distance, within a window around the pace maker. To the
// side a spring pulls the body towards its lane; up and down it follows drawn curves. Its box is swept through the
// ground on the way.
//
// Copies are told the distance ten times a second, and hear of each change of lane and each jump; the rest they work
// out in the same way as the owner.
class PlayerMovement : public PlayerPart {
public:
    static constexpr int executionOrder = StepOrder::Players;

    void PlaceAtStart(int laneIndex);
    Orvane::LaneMovement& LaneMovement() const { return *_lane; }

    // ---- What it is told to do, on every member

    // Towards a side without a lane it only starts and comes back.
    void ChangeLane(LaneGroupAnchor::Direction direction);
    void ForceChangeLane(int laneIndex)
    {
        if (_lane) _lane->ForceChangeLane(laneIndex);
    }
    void ForceMoveTransform();  // to its lane, at once
    bool CanJump() const;       // false: it has jumped twice since it last stood
    bool Jump();                // whether it could
    void KnockBack();
    void SetUseGravity(bool useGravity);
    void BeginHover();  // for an action skill: at the same height above the ground
    void EndHover();
    void ReturnTo(float height);  // above where it is, without any speed

    // ---- Where it is

    bool IsGrounded() const { return !_grounded.empty(); }
    bool UseGravity() const { return _useGravity; }
    int JumpCount() const { return _jumpCount; }
    int CurrentLaneIndex() const { return _currentLaneIndex; }
    int CurrentLineIndex() const { return _currentLineIndex; }  // -1 behind the pace maker, 0 beside it, 1 ahead
    MoveLimitedState MoveLimitState() const { return _moveLimitState; }
    const Vector3& LaneCoord() const { return _targetCoord; }  // where its lane wants it
    const Vector3& Velocity() const { return _velocity; }      // to the side and upwards
    float Speed() const;                                       // along the course
    void SetColliderEnabled(bool isEnabled);
    bool IsOwnCollider(const Ref<engine::Collider>& collider) const;

protected:
    void OnPhysicsStep() override;
    void OnNetplayStream(net::NetplayStream& stream) override;

private:
    void Move(const Vector3& from);
    void Advance();
    float GetVelocity() const;
    float GetBaseSpeed() const;
    void FollowLines();
    Vector3 LaneTarget();
    Vector3 Hover(const Vector3& to);

    bool MeetGround(const Vector3& from, Vector3& to);  // false: it ran head-on into a wall
    void KickOffWall(const Vector3& point, const Vector3& normal, Vector3& to);
    void StandOn(std::vector<Ref<engine::Collider>> ground);

    // What content sets.
    Ref<Body> Rigidbody;
    Ref<BoxCollider> Collider;
    Ref<JumpCurveController> JumpController;
    Ref<Orvane::DashAndBrake> DashAndBrake;
    float FollowRatio = 11.78f;   // how stiffly the body follows its lane
    float LaneChangePower = 14;   // how hard it is pushed to another one
    float RefusedPower = 3.4f;    // and how fast it starts towards none
    Vector3 KnockbackForce;       // its z is the speed along the course meanwhile
    float SkillMoveLerpTime = 1;  // the part of the way that it goes in each step of a skill

    std::unique_ptr<Orvane::LaneMovement> _lane;
    Vector3 _velocity;
    Vector3 _targetCoord;
    std::vector<Ref<engine::Collider>> _grounded;
    int _jumpCount = 0;
    bool _useGravity = true;
    bool _hasLeapt = false;  // along the course; the world follows with the next step
    int _currentLaneIndex = 0;
    int _currentLineIndex = 0;
    MoveLimitedState _moveLimitState = MoveLimitedState::None;

    // In a skill.
    bool _isSearchingGround = false;
    float _heightAboveGround = 0;
    float _hoverHeight = 0;
    Vector3 _actualPosition;  // where the party is, while the skill moves its body elsewhere
    Vector3 _defaultColliderCenter;

    // Of a copy: from where to where it goes until it is told more.
    float _interpolateZ = 0;
    float _targetZ = 0;
    float _elapsedTimeFromSynchronize = 0;
    float _lag = 0;     // of its owner's words; 0 for the own party
    float _behind = 0;  // seconds of a move that its owner has seen already: until then it lives twice as fast
};

}
