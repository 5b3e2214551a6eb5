#include "game/bosses/actions/tailwind.h"

#include "engine/rx/time.h"
#include "game/combat/combatants.h"
#include "game/player/dash_and_brake.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(Tailwind, BASE(ShotAttackObject), SkillRate)

// Two leaps, the second one on top of the first, and forward.
void Tailwind::OnHit(const Ref<engine::Collider>&, const Ref<Entity>& other)
{
    constexpr float second = 0.22f;
    const auto hero = other->Get<ICharacter>();
    if (!hero || std::exchange(_hasCarried, true)) return;
    hero->GetParty().AdjustActionSkillTime(-SkillRate, hero->GetIndex());
    const auto leap = [] { RunCoordinator::Instance().Events.JumpEvent.OnNext({}); };
    leap();
    if (const auto party = RunCoordinator::Instance().MyPlayer()) party->Pace().StartDash();
    Timer(second).Subscribe([leap](std::int64_t) { leap(); }).AddTo(this);
    _carries.OnNext({});
}

}
