#include <utility>
#include <vector>

#include "engine/scenery/world_figure.h"
#include "game/enemies/enemy_controller.h"

namespace Orvane {

// What a boss carries burns down with his life, a step for each of the dusks: its joint sinks into what holds it, and
// the evening gets darker.
class BurnsDown final : public BrindleBehaviour {
private:
    void OnUpdate() override
    {
        const auto boss = GetInParent<EnemyController>();
        const auto steps = static_cast<int>(Dusks.size());
        if (!boss || boss->GetMaxHP() <= 0) return;
        const int burnt = steps - (boss->HP() * steps + boss->GetMaxHP() - 1) / boss->GetMaxHP();
        if (std::exchange(_burnt, burnt) == burnt) return;
        Get<WorldFigure>()->Slip = {.joint = Joint,
                                    .y = Length * static_cast<float>(burnt) / static_cast<float>(steps)};
        for (int i = 0; i < steps; ++i) Dusks[static_cast<std::size_t>(i)]->SetActive(i < burnt);
    }

    std::string Joint;
    float Length = 0;  // of all that burns
    std::vector<Ref<Entity>> Dusks;
    int _burnt = 0;
};

FIELDS(BurnsDown, Joint, Length, Dusks)

}
