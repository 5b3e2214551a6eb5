#pragma once

#include "framework/names.h"
#include "game/enemies/ai/enemy_action.h"

namespace Orvane {

class BossCustomizableBehaviour;

// What a boss does before anything else. He comes near for it, since nobody could strike him far away, and neither his
// shields nor his temper take his mind off it. Whoever has been rushed does what is named under AfterRush at once, or
// when he has calmed down: there is something to strike soon.
class FirstThing final : public BrindleBehaviour {
public:
    void Do(const Ref<EnemySkillAction>& action, float after = 0);
    void Wait(bool does);  // something else is on his mind, also if he has begun already

private:
    void OnUpdate() override;
    Flow<Unit> ComeAndDo(Ref<BossCustomizableBehaviour> boss, Ref<EnemySkillAction> action, float after);

    Ref<EnemySkillAction> AfterRush;
    float ComeTime = 1.4f;   // at most, from far away,
    float LandTime = 0.25f;  // and until he has landed there
    bool _waits = false, _wasStunned = false, _owes = false;
    SerialSubscription _doing;
};

}
