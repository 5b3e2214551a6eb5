/*
 * A shot that helps: it carries whoever it touches in two leaps and a dash, once. While the party
 * can't be hit it holds still close behind, so that it isn't wasted, and Waits decides this at
 * each physics step. OnHit sets _hasCarried, after which it neither waits nor counts in IsAwaited.
 */
#include "game/bosses/actions/tailwind.h"

#include <algorithm>
#include <cmath>

#include "engine/app/engine.h"
#include "engine/rx/time.h"
#include "game/combat/combatants.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/player/dash_and_brake.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"
#include "game/run/skill_gifts.h"

namespace Orvane {

FIELDS(Tailwind, BASE(ShotAttackObject), SkillRate, Patience, Thanks)

bool Tailwind::IsAwaited()
{
    const auto& run = RunCoordinator::Instance();
    const auto party = run.MyPlayer();
    return party && std::ranges::any_of(run.ObjectRoot().GetAllInChildren<Tailwind>(), [&](const auto& wind) {
               return !wind->_hasCarried && wind->Place().WorldPosition().z < party->Place().WorldPosition().z;
           });
}

bool Tailwind::Waits() const
{
    constexpr float behind = 1.6f;
    const auto party = RunCoordinator::Instance().MyPlayer();
    // _waited is never set back, so Patience limits all the waiting together, not each halt.
    if (_hasCarried || _waited >= Patience || !party || !party->IsInvincible()) return false;
    const Vector3 way = party->Place().WorldPosition() - Place().WorldPosition();
    return way.z > 0 && way.z < behind && std::abs(way.x) < LaneWidth / 2;
}

void Tailwind::OnPhysicsStep()
{
    // Holding still means leaving out the base's step; only the time is counted.
    if (!Waits()) return ShotAttackObject::OnPhysicsStep();
    _waited += Time().delta;
}

// Two leaps, the second one on top of the first, and forward.
void Tailwind::OnHit(const Ref<engine::Collider>&, const Ref<Entity>& other)
{
    constexpr float second = 0.22f;
    const auto hero = other->Get<ICharacter>();
    // The flag is set only if a character was hit, so other things don't use it up.
    if (!hero || std::exchange(_hasCarried, true)) return;
    hero->GetParty().AdjustActionSkillTime(-SkillRate, hero->GetIndex());
    if (const auto party = RunCoordinator::Instance().MyPlayer()) Own<SkillGifts>().Show(*party, hero->GetIndex());
    if (Thanks) {
        constexpr float thanked = 1.1f;
        // Moved to the object root, so that it can outlast the wind.
        Thanks->SetParent(&RunCoordinator::Instance().ObjectRoot());
        Thanks->SetActive(true);
        Thanks->Destroy(thanked);
    }
    const auto leap = [] { RunCoordinator::Instance().Events.JumpEvent.OnNext({}); };
    leap();
    if (const auto party = RunCoordinator::Instance().MyPlayer()) party->Pace().StartDash();
    // Tied to the wind: if that is gone within 0.22 seconds, the second leap doesn't come.
    Timer(second).Subscribe([leap](std::int64_t) { leap(); }).AddTo(this);
    _carries.OnNext({});
}

}
