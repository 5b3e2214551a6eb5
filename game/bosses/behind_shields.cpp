#include "engine/core/fields.h"
#include "engine/scenery/world_sprite.h"
#include "framework/app/behaviour.h"
#include "game/bosses/weakness_point.h"

namespace Orvane {

// A picture where a boss's shields hang. If they do when it comes it isn't seen: one looks at them, and at the ground.
class BehindShields final : public BrindleBehaviour {
    void OnEnable() override
    {
        const auto shields = World::Current().FindAll<WeaknessPoint>(false);
        Get<WorldSprite>()->Color.a = shields.empty() ? 1 : 0;
    }
};

FIELDS(BehindShields)

}
