#include "engine/rx/time.h"
#include "game/bosses/actions/perform.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/ai/enemy_action.h"
#include "game/motions/skeleton_animation_controller.h"

namespace Orvane {

// What a boss does while he plays a motion that isn't an attack, one after another, and nobody has called him to. Each
// member sees to it for himself.
class Alongside final : public BrindleBehaviour {
private:
    void OnStart() override
    {
        GetInParent<SkeletonAnimationController>()
            ->OnBegin(Motion)
            .Subscribe([this](Unit) { _doing = PerformAll().Subscribe([](Unit) {}); })
            .AddTo(this);
    }
    Flow<Unit> PerformAll();

    std::string Motion;
    float After = 0, Interval = 1;     // seconds
    std::vector<std::string> Actions;  // by their names
    SerialSubscription _doing;
};

FIELDS(Alongside, Motion, After, Interval, Actions)

Flow<Unit> Alongside::PerformAll()
{
    co_await Timer(After);
    for (const auto& name : Actions) {
        if (const auto action = GetInParent<CustomizableBehaviour>()->GetSkillAction(name)) {
            Perform(*action).Subscribe([](bool) {}).AddTo(this);
        }
        co_await Timer(Interval);
    }
}

}
