#include <algorithm>
#include <utility>

#include "engine/rx/time.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/motions/skeleton_animation_controller.h"

namespace Orvane {

// While a boss plays a motion each blow counts more on his shields: who stayed has something of it.
class OffBalance final : public BrindleBehaviour {
private:
    void OnStart() override
    {
        GetInParent<SkeletonAnimationController>()
            ->CurrentTrack()
            .Subscribe([this](const MotionTrack::Entry& entry) {
                const bool is = entry && (entry->name == Motion || std::ranges::count(GoesOn, entry->name) > 0);
                const bool was = std::exchange(_is, is);
                _ending.Clear();
                const auto boss = GetInParent<BossCustomizableBehaviour>();
                if (!boss) return;
                if (is && GoesOnFor > 0 && entry->name != Motion) {
                    _ending = Timer(GoesOnFor).Subscribe([this](std::int64_t) { _off = {}; });
                }
                if (is == was) return;
                _off = is ? boss->Shields().BeOffBalance(Times) : Scoped();
                if (Raises && is) boss->Shields().Raise();
                if (Stays) _stay = is ? boss->Shields().StayPut() : Scoped();
                if (GivesWay && was) boss->Shields().LetGo();
            })
            .AddTo(this);
    }

    std::string Motion;
    std::vector<std::string> GoesOn;  // also in these, which follow it
    float GoesOnFor = 0;              // seconds of such a one, then they count once. 0: all of it
    float Times = 2;
    bool GivesWay = false;  // whoever is through with his shields by the end has stopped him
    bool Stays = false;     // each shield on its lane
    bool Raises = false;    // they come up for that, if he has shown none yet
    bool _is = false;
    Scoped _off, _stay;
    SerialSubscription _ending;
};

FIELDS(OffBalance, Motion, GoesOn, GoesOnFor, Times, GivesWay, Stays, Raises)

}
