#include "game/bosses/interlude.h"

#include "engine/rx/time.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/enemy_controller.h"
#include "game/motions/motion_controller_base.h"
#include "game/motions/skeleton_animation_controller.h"
#include "game/sound/sfx_param.h"

namespace Orvane {

Flow<Unit> PlayInterlude(Ref<CustomizableBehaviour> boss, float after, std::string motion, std::function<void()> begins)
{
    boss->Distract(true);
    const Scoped end(Subscription::Of([boss] {
        if (boss) boss->Distract(false);
    }));
    const auto minds = [boss] { return boss && boss->IsInterruptableState() && !boss->EnemyController().IsDead(); };
    co_await Timer(after);
    constexpr double longest = 8;  // seconds that he stands there for it
    const double start = Time().game;
    while (minds() && boss->IsBusy() && Time().game - start < longest) co_await NextFrame();
    if (!minds() || boss->IsBusy()) co_return;
    const auto figure = boss->MotionController();
    if (!figure->PlayAction(motion, 1)) co_return;
    begins();
    co_await Timer(figure->GetActionDuration(motion));
}

// Once in a fight, when a boss has done something often enough, he has to do something else. If he doesn't come to it,
// then the next time.
class Aside final : public BrindleBehaviour {
private:
    void OnStart() override
    {
        GetInParent<SkeletonAnimationController>()
            ->OnBegin(Cause)
            .Subscribe([this](Unit) {
                if (--Times > 0 || _isOver) return;
                _playing = PlayInterlude(GetInParent<CustomizableBehaviour>(), 0, Motion, [this] {
                               _isOver = true;
                               PlaySFX(AsideSFXParam, life);
                           }).Subscribe([](Unit) {});
            })
            .AddTo(this);
    }

    std::string Motion, Cause;
    int Times = 1;  // of the cause
    bool _isOver = false;
    SFXParam AsideSFXParam;
    SerialSubscription _playing;
};

FIELDS(Aside, Motion, Cause, Times, AsideSFXParam)

}
