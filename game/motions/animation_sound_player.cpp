/*
 * Plays the sound that its list gives for a named moment, heard through the
 * AnimationEventObservable on the same object.
 */
#include "game/motions/animation_sound_player.h"

#include <algorithm>

#include "game/motions/animation_event_observable.h"
#include "game/sound/sound_player.h"

namespace Orvane {

FIELDS(AnimationSound, EventKey, SoundName)
FIELDS(AnimationSoundPlayer, EventDatas)

void AnimationSoundPlayer::OnStart()
{
    BrindleBehaviour::OnStart();
    Get<AnimationEventObservable>()
        ->OnFire()
        .Subscribe([this](const std::string& name) {
            // The first entry with the key wins; a moment without one stays silent.
            const auto known = std::ranges::find(EventDatas, name, &AnimationSound::EventKey);
            if (known != EventDatas.end()) SoundPlayer::Instance().PlaySFX(known->SoundName);
        })
        .AddTo(this);
}

}
