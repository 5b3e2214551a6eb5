#include "game/bosses/boss_customizable_behaviour.h"
#include "game/motions/skeleton_animation_controller.h"

namespace Orvane {

// While he plays a motion each blow counts more on his shields: who stayed has something of it.
class OffBalance final : public BrindleBehaviour {
private:
    void OnStart() override
    {
        GetInParent<SkeletonAnimationController>()
            ->CurrentTrack()
            .Subscribe([this](const MotionTrack::Entry& entry) {
                const auto boss = GetInParent<BossCustomizableBehaviour>();
                if (boss) boss->BeOffBalance(entry && entry->name == Motion ? Times : 1);
            })
            .AddTo(this);
    }

    std::string Motion;
    float Times = 2;
};

FIELDS(OffBalance, Motion, Times)

}
