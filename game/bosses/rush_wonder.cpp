/*
 * Shows the thing and leaves its movement to a SkillWonder on the same entity, if there is one.
 * Sound and impact hang on a timer of their own, so they come without it too.
 */
#include "game/bosses/rush_wonder.h"

#include "engine/rx/time.h"
#include "game/player/skill_wonder.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(RushWonder, Word, SFX, ImpactTime, Height, IsLast)

void RushWonder::Hang(float size)
{
    Self().SetActive(true);
    if (const auto thing = Get<SkillWonder>()) thing->Hang(Height, size);
}

void RushWonder::Fall()
{
    Self().SetActive(true);
    if (const auto thing = Get<SkillWonder>()) thing->Fall();
    // After an earlier fall this makes IsDown false again until the timer fires.
    _isDown = false;
    Timer(ImpactTime)
        .Subscribe([this](std::int64_t) {
            _isDown = true;
            if (!SFX.empty()) RunCoordinator::Instance().PlaySFX(SFX);
        })
        .AddTo(this);
}

}
