#pragma once

#include "game/enemies/attacks/flying_attack.h"

namespace Orvane {

// Wind that comes along a lane from behind. It lifts whoever runs there high into the air, and his skill is back
// sooner.
class Tailwind final : public ShotAttackObject {
public:
    const Stream<Unit>& OnCarry() const { return _carries; }
    void OnHit(const Ref<engine::Collider>& collider, const Ref<Entity>& other) override;

private:
    float SkillRate = 0.5f;  // of its rest that is over at once

    bool _hasCarried = false;
    Subject<Unit> _carries;
};

}
