/*
 * Hands an action's sound to SoundPlayer once its delay has passed.
 */
#include "game/sound/sfx_param.h"

#include "engine/core/fields.h"
#include "engine/core/text.h"
#include "framework/rx/alarm.h"
#include "game/sound/sound_player.h"

namespace Orvane {

FIELDS(SFXParam, SFXFileName, DelayTime)

void PlaySFX(const SFXParam& param, Life& actor)
{
    if (IsBlank(param.SFXFileName)) return;
    // The name is copied into the callback, as the param may be gone by then.
    Alarm::Timer(param.DelayTime)
        .Subscribe([name = param.SFXFileName](std::int64_t) { SoundPlayer::Instance().PlaySFX(name); })
        .AddTo(actor);
}

}
