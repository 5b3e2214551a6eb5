#include <utility>

#include "engine/rx/time.h"
#include "game/motions/skeleton_animation_controller.h"
#include "game/sound/sfx_param.h"

namespace Orvane {

// What belongs to a motion of the figure above, and isn't part of it: a light, a word, something that flies. It comes
// when the motion has reached it, each time anew, and goes with it, or earlier.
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
        Hide();
        if (!isDone) return;
        _coming = Timer(After).Subscribe([this](std::int64_t) {
            Scene->SetActive(true);
            PlaySFX(SceneSFXParam, life);
            if (Until > After) _coming = Timer(Until - After).Subscribe([this](std::int64_t) { Hide(); });
        });
    }

    void Hide()
    {
        if (!Scene->IsActiveSelf()) return;
        Scene->SetActive(false);
        if (NextTime) Scene = std::exchange(NextTime, {});
    }

    std::string Motion;
    float After = 0, Until = 0;  // seconds. Without an end it stays as long as the motion
    Ref<Entity> Scene;
    Ref<Entity> NextTime;  // if there is one, it comes instead from the second time on
    SFXParam SceneSFXParam;
    SerialSubscription _coming;
};

FIELDS(DuringMotion, Motion, After, Until, Scene, NextTime, SceneSFXParam)

}
