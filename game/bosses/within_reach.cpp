#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "game/bosses/boss_customizable_behaviour.h"
#include "game/motions/skeleton_animation_controller.h"

namespace Orvane {

// Whoever strikes a boss has to leave his shield when he leaps there: none of them changes its lane while he plays one
// of the motions. And when he sits down beside the party they come up at once, the first time too, so that one has
// something of him being so near.
class WithinReach final : public BrindleBehaviour {
private:
    void OnStart() override
    {
        GetInParent<SkeletonAnimationController>()
            ->CurrentTrack()
            .Subscribe([this](const MotionTrack::Entry& entry) {
                const auto isOneOf = [&entry](const auto& all) {
                    return entry && std::ranges::find(all, entry->name) != all.end();
                };
                const auto boss = GetInParent<BossCustomizableBehaviour>();
                if (!boss) return;
                const bool sits = isOneOf(Sitting), is = sits || isOneOf(Leaping);
                if (std::exchange(_is, is) != is) _stay = is ? boss->Shields().StayPut() : Scoped();
                if (sits) boss->Shields().Raise();
            })
            .AddTo(this);
    }

    std::vector<std::string> Leaping, Sitting;
    bool _is = false;
    Scoped _stay;
};

FIELDS(WithinReach, Leaping, Sitting)

}
