#include <optional>
#include <utility>

#include "engine/animation/particle_system.h"
#include "game/bosses/actions/great_wave.h"
#include "game/bosses/boss_customizable_behaviour.h"

namespace Orvane {

// Those who run down the lanes for a boss when his last shield breaks fly off: one sees what one was spared.
class Scattered final : public BrindleBehaviour {
private:
    void OnUpdate() override
    {
        const auto boss = GetInParent<BossCustomizableBehaviour>();
        if (!boss) return;
        const bool wasStunned = std::exchange(_isStunned, boss->CurrentState().Value() == BehaviourState::Stun);
        const auto last = std::exchange(_ran, {});
        if (_isStunned && !wasStunned && last) {
            Place().SetWorldPosition(*last);
            Get<ParticleSystem>()->Restart();
        }
        for (const auto& wave : World::Current().FindAll<GreatWave>(false)) _ran = wave->Place().WorldPosition();
    }

    bool _isStunned = false;
    std::optional<Vector3> _ran;  // where they were a moment ago, if there are any
};

FIELDS(Scattered)

}
