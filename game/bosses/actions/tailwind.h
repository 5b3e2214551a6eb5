#pragma once

#include "game/enemies/attacks/flying_attack.h"

namespace Orvane {

// Wind that comes along a lane from behind. It lifts whoever runs there high into the air, and his skill is back
// sooner. Who is busy with his skill isn't passed by: it waits at his back.
class Tailwind final : public ShotAttackObject {
public:
    static bool IsAwaited();  // one is on its way, and hasn't come by yet
    const Stream<Unit>& OnCarry() const { return _carries; }
    void OnHit(const Ref<engine::Collider>& collider, const Ref<Entity>& other) override;

private:
    void OnPhysicsStep() override;
    bool Waits() const;

    float SkillRate = 0.5f;  // of its rest that is over at once
    float Patience = 3;      // seconds

    Ref<Entity> Thanks;  // stays where somebody was lifted, and tells what he got

    bool _hasCarried = false;
    float _waited = 0;
    Subject<Unit> _carries;
};

}
