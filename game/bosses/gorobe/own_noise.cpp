#include "framework/app/behaviour.h"
#include "game/bosses/gorobe/slumber.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"

namespace Orvane {

// A boss makes this noise himself: whoever sleeps on him is used to it, and hears no hero's skill meanwhile.
class OwnNoise final : public BrindleBehaviour {
private:
    void OnEnable() override
    {
        const auto boss = EnemyManager::Instance().Target.Value();
        const auto sleeper = boss ? boss->Self().GetInChildren<Slumber>() : Ref<Slumber>();
        if (sleeper) sleeper->DrownOut(LastsFor);
    }

    float LastsFor = 0.5f;  // seconds
};

FIELDS(OwnNoise, LastsFor)

}
