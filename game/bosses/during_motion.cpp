#include "engine/rx/time.h"
#include "game/motions/skeleton_animation_controller.h"
#include "game/sound/sfx_param.h"

namespace Orvane {

// What belongs to a motion of the figure above, and isn't part of it: a light, a word, something that flies. It comes
// when the motion has reached it, each time anew, and goes with it.
class DuringMotion final : public BrindleBehaviour {
private:
    void OnStart() override
    {
        GetInParent<SkeletonAnimationController>()
            ->CurrentTrack()
            .Subscribe([this](const MotionTrack::Entry& entry) { Follow(entry && entry->name == Motion); })
            .AddTo(this);
    }

    void Follow(bool isDone)
    {
        _coming.Clear();
        Scene->SetActive(false);
        if (!isDone) return;
        _coming = Timer(After).Subscribe([this](std::int64_t) {
            Scene->SetActive(true);
            PlaySFX(SceneSFXParam, life);
        });
    }

    std::string Motion;
    float After = 0;  // seconds
    Ref<Entity> Scene;
    SFXParam SceneSFXParam;
    SerialSubscription _coming;
};

FIELDS(DuringMotion, Motion, After, Scene, SceneSFXParam)

}
