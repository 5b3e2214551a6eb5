#include <algorithm>

#include "engine/core/numbers.h"
#include "game/player/character.h"
#include "game/player/jump_curve_controller.h"
#include "game/player/player_actions.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"
#include "game/player/player_movement.h"
#include "game/run/layer.h"
#include "game/run/run_coordinator.h"

// What a party's box meets on its way: ground to stand on, walls to kick off, and those that end the way.

namespace Orvane {

namespace {

constexpr float Lift = 0.01f;       // it starts that much above the ground, or it would hit what it stands on
constexpr float StepHeight = 0.1f;  // what is higher is a wall

bool IsWall(const Physics::Hit& hit, const Vector3& from)
{
    return hit.distance > 0 && hit.normal.y <= 0 && hit.point.y - hit.collider->ClosestPoint(from).y > StepHeight;
}

}

bool PlayerMovement::MeetGround(const Vector3& from, Vector3& to)
{
    const Vector3 start{from.x, from.y + Lift, from.z}, way = to - start;
    std::vector<Ref<engine::Collider>> ground;
    for (const auto& hit :
         Physics::Instance().Cast(Collider->PoseAt(start), way.Normalized(), way.Length(), LayerBit(Layer::Ground))) {
        const bool isKnown = std::ranges::find(_grounded, hit.collider) != _grounded.end();
        if (hit.distance == 0 && !isKnown) continue;
        if (IsWall(hit, from)) {
            if (NearlyEqual(hit.normal.x, 0)) return false;
            KickOffWall(hit.point, hit.normal, to);
            continue;
        }
        ground.push_back(hit.collider);
        if (const auto wayOut = Penetration(Collider->PoseAt(to), hit.collider->Pose())) to += *wayOut;
    }
    StandOn(std::move(ground));
    return true;
}

void PlayerMovement::KickOffWall(const Vector3& point, const Vector3& normal, Vector3& to)
{
    const bool toRight = normal.x > 0;
    to.x = point.x + (toRight ? 1.0f : -1.0f) * Collider->Bounds().Extents().x;
    ChangeLane(toRight ? LaneGroupAnchor::Direction::Right : LaneGroupAnchor::Direction::Left);
    Run().Events.LaneMoveStartEvent.OnNext();
}

void PlayerMovement::StandOn(std::vector<Ref<engine::Collider>> ground)
{
    const auto before = std::exchange(_grounded, std::move(ground));
    const bool isNew =
        std::ranges::any_of(_grounded, [&](const auto& one) { return std::ranges::find(before, one) == before.end(); });
    if (isNew && !Run().IsGameOver()) {
        Player->Hits().OnGround();
        if (std::exchange(_jumpCount, 0) > 0) Player->Actions().Landing();
    }
    if (before.empty() == _grounded.empty()) return;
    JumpController->OnGroundStateChanged(IsGrounded());
    Player->SetMotionVariable("is_air", !IsGrounded());
}

// ---- Action skills: the party keeps its height above the ground while the staging moves its figure ----

void PlayerMovement::BeginHover()
{
    _isSearchingGround = true;
    _hoverHeight = Place().WorldPosition().y;
    _actualPosition = Place().WorldPosition();
    _grounded.clear();
    SetUseGravity(false);
}

void PlayerMovement::EndHover()
{
    Collider->center = _defaultColliderCenter;
    Rigidbody->PlaceAt(_actualPosition);
    SetUseGravity(true);
}

Vector3 PlayerMovement::Hover(const Vector3& to)
{
    const float above = _lane->AbsoluteHeight() + Collider->Bounds().Extents().y + 10;
    const Vector3 center{to.x + Collider->center.x, above, to.z + Collider->center.z};
    const auto below = Physics::Instance().Cast(Shape::Of(center, Collider->size * 0.5f, Place().WorldRotation()),
                                                -Vector3::Up, 20, LayerBit(Layer::Ground));
    if (!below.empty()) {
        const float ground = above - (below.front().distance - Lift) - _defaultColliderCenter.y;
        if (std::exchange(_isSearchingGround, false)) _heightAboveGround = std::max(_hoverHeight - ground, 0.0f);
        _hoverHeight = ground + _heightAboveGround;
    }
    _actualPosition = {to.x, _hoverHeight, to.z};
    const auto& figure = Player->CurrentCharacter().SkillTransform();
    Collider->center = _defaultColliderCenter + figure->place.position;
    return Lerp(Place().WorldPosition(), _actualPosition, SkillMoveLerpTime);
}

}
