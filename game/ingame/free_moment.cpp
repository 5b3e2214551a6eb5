#include "game/ingame/free_moment.h"

#include <algorithm>

#include "engine/input/input.h"
#include "engine/rx/time.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"
#include "game/run/run_coordinator.h"
#include "game/run/warning_area.h"

namespace Orvane {

FIELDS(FreeMoment)

void FreeMoment::OnUpdate()
{
    if (!_run || !_run->MyPlayer()) return;
    const auto follow = [](float& since, bool is, float seconds) { since = is ? 0 : since + seconds; };
    follow(_sinceStaged, IsStaged(), Time().delta);
    follow(_sinceStrike, IsStriking(), Time().delta);
    follow(_sinceTouch, !Input::Current().Pointers().empty(), Time().unscaledDelta);
}

bool FreeMoment::MaySpeak() const
{
    constexpr float seen = 0.8f;
    return _sinceStaged > seen;
}

bool FreeMoment::MayHalt() const
{
    constexpr float passed = 0.3f;
    return MaySpeak() && _sinceStrike > passed && AreHandsStill() && _run->MyPlayer()->IsGrounded();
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

bool FreeMoment::IsStriking() const
{
    const auto target = EnemyManager::Instance().Target.Value();
    const auto boss = target ? target->Get<BossCustomizableBehaviour>() : Ref<BossCustomizableBehaviour>();
    return (boss && boss->Tricks().IsPlaying(0)) || !World::Current().FindAll<WarningArea>(false).empty();
}

}
