#pragma once

#include <optional>

#include "game/enemies/enemy_debuffable.h"
#include "game/run/step_order.h"

namespace engine {
class Body;
}

namespace Orvane {

class PlayerController;

// Follows one party from cell to cell, a lane or a line at a time, and weakens whoever is inside. Without that party it
// stays where it is.
class TrackingDebuffObject : public EnemyDeBuffable {
public:
    static constexpr int executionOrder = StepOrder::Thrown;

    struct Cell {
        int lane = 0;  // of players' lanes
        int line = 0;  // as players count them
        bool operator==(const Cell&) const = default;
    };
    struct Times {
        float StartEffectTime = 0;    // after it was made
        float StartHitTime = 0;       // after that
        float HitTime = 0;            // for so long it can hurt
        float MoveTimePerSquare = 0;  // from cell to cell
    };
    void Initialize(const Times& times, Cell start, int trackingPlayerIndex);
    void RiseFrom(const Vector3& source);  // it drifts from there to its first cell until it hurts
    void ResetAttack();                    // it thins out; may come twice

protected:
    void OnPhysicsStep() override;

private:
    void Drift(float share);
    void Chase(float seconds);
    Cell NextTo(const PlayerController& party) const;
    static Vector3 PlaceOf(const Cell& cell, const Vector3& otherwise);

    Ref<Body> Rigidbody;
    Ref<Collider> TrackingCollider;
    Ref<Entity> StartEffect, LoopEffect, EndEffect;
    float EndTime = 1;  // seconds in which it thins out

    Ref<PlayerController> TargetPlayer;
    std::optional<Vector3> _source;
    Times _times;
    float _elapsed = 0;
    bool _hasEnded = false;
    Cell _from, _to;
    float _moved = 0;  // seconds on the way between them
};

}
