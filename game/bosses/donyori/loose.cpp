#include "engine/rx/time.h"
#include "game/motions/skeleton_animation_controller.h"

namespace Orvane {

// Something sits loose on a boss: each time that he does a certain thing, it slips further.
class Loose final : public BrindleBehaviour {
private:
    void OnStart() override
    {
        GetInParent<SkeletonAnimationController>()
            ->OnBegin(Motion)
            .Subscribe([this](Unit) { _slipping = Timer(After).Subscribe([this](std::int64_t) { Slip(); }); })
            .AddTo(this);
    }

    void Slip()
    {
        if (_times == Most) return;
        const auto times = static_cast<float>(++_times);
        GetInParent<WorldFigure>()->Slip = {Joint, Turn * times, X * times, Y * times};
    }

    std::string Joint, Motion;
    float After = 0;  // seconds
    float Turn = 0, X = 0, Y = 0;
    int Most = 3;  // times
    int _times = 0;
    SerialSubscription _slipping;
};

FIELDS(Loose, Joint, Motion, After, Turn, X, Y, Most)

}
