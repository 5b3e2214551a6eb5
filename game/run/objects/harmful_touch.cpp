#include "game/run/objects/harmful_touch.h"

#include "engine/core/fields.h"
#include "engine/core/numbers.h"
#include "engine/physics/collider.h"
#include "game/player/player_controller.h"
#include "game/run/layer.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(HarmfulTouch, Share)

void HarmfulTouch::OnTriggerStay(const Touch& touch)
{
    auto& run = RunCoordinator::Instance();
    if (touch.other->Self().layer != Layer::Player) return;  // its blows reach farther than its body
    const auto party = touch.other->GetInParent<PlayerController>();
    if (!party || party->IsRemote() || party->IsInvincible() || !run.WasRunning.Value()) return;
    if (party->Place().WorldPosition().z > Place().WorldPosition().z) return;
    const int damage = ToInt32(static_cast<float>(party->GetPartyHP()) * Share);
    party->SyncDamage({.Infos = {{.Damage = damage, .SourceType = DamageSourceType::Trap, .IsActiveKnockBack = true}}});
    run.Tallies.TellCaughtGimmick();
}

}
