#pragma once

#include "engine/core/color.h"
#include "engine/scenery/scenic.h"
#include "game/enemies/enemy_attackable.h"
#include "game/run/step_order.h"

namespace engine {
class BoxCollider;
}

namespace Orvane {

class WarningArea;

// Light, steam or rain that lies on a stretch of ground, from its object's place on.
class Beam : public Scenic {
public:
    float Width = 1.5f;
    float Length = 0;
    bool IsOver = false;    // it runs off
    bool IsRefuge = false;  // other lanes are struck next, while it lies there

    void DrawMark(Scenery& scenery) override;

protected:
    engine::Color Color{1, 0.93f, 0.62f, 1};
    engine::Color Edge{0, 0, 0, 0};  // beside its core, while it hurts; else its own colour

private:
    void DrawGood(Scenery& scenery) const;

    engine::Color Border{0, 0, 0, 0};   // for what is as pale as the ground
    engine::Color Streaks{0, 0, 0, 0};  // which run along it, so that one sees wind
    bool IsGood = false;                // nobody is hurt there, or something waits: one look on every ground
    bool IsExact = false;               // it shows lanes: its edges are straight, and only its light wavers
};

// Begins far ahead and grows along a lane towards the party. It hurts on all of its length, or at its head alone.
class StayLaneAttackObject : public EnemyAttackable {
public:
    static constexpr int executionOrder = StepOrder::Thrown;

    void Initialize(const Vector3& origin, float width, float speed, float launchTime, float lifeTime);
    void BeRefuge() { Beam->IsRefuge = true; }

protected:
    void OnPhysicsStep() override;

private:
    void Grow(float way);
    void Drain();

    Ref<BoxCollider> Collider;
    Ref<Orvane::Beam> Beam;
    Ref<Entity> MoveTransform;  // its head
    Ref<WarningArea> Way;       // before it
    float Trail = 0;            // how far behind its head it hurts; 0: wherever it lies
    float StartMoveTime = 0;
    float DrainTime = 0;  // of its life: it runs off, and hurts no longer
    Vector3 _origin;
    float _speed = 0;
    float _remainLaunchTime = 0;
    float _lifeTime = 0;
    float _elapsed = 0;
    float _length = 0;
};

}
