#include "game/ingame/free_moment.h"

#include <algorithm>

#include "engine/input/input.h"
#include "engine/rx/time.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(FreeMoment)

void FreeMoment::OnUpdate()
{
    if (!_run || !_run->MyPlayer()) return;
    const auto follow = [](float& since, bool is, float seconds) { since = is ? 0 : since + seconds; };
    follow(_sinceStaged, IsStaged(), Time().delta);
    follow(_sinceTouch, !Input::Current().Pointers().empty(), Time().unscaledDelta);
}

bool FreeMoment::MaySpeak() const
{
    constexpr float seen = 0.8f;
    return _sinceStaged > seen;
}

bool FreeMoment::AreHandsStill() const
{
    constexpr float secondTap = 0.55f;
    return _sinceTouch > secondTap;
}

bool FreeMoment::IsSkillShown() const
{
    return std::ranges::any_of(_run->MyPlayer()->AllCharacter(),
                               [](const auto& hero) { return hero->IsActivatingSkill().Value(); });
}

// A skill, a hit, or whatever else takes the run out of his hands.
bool FreeMoment::IsStaged() const
{
    return !_run->WasRunning.Value() || _run->IsPlayerControlForbid.Value() || _run->IsShowBossStartUI().Value() ||
           _run->MyPlayer()->Hits().IsJustHit() || IsSkillShown();
}

}
