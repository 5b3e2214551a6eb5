#include "engine/core/fields.h"
#include "engine/core/numbers.h"
#include "engine/physics/collider.h"
#include "framework/app/behaviour.h"
#include "game/player/player_controller.h"
#include "game/run/layer.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// Thorns and whatever else on the course hurts by itself, without an enemy behind it. A hit costs a share of what the
// party has brought along, so that it is the same to beginners and to heroes, alone and in a team.
class HarmfulTouch final : public BrindleBehaviour {
private:
    void OnTriggerStay(const Touch& touch) override;

    float Share = 0.08f;
};

FIELDS(HarmfulTouch, Share)

void HarmfulTouch::OnTriggerStay(const Touch& touch)
{
    auto& run = RunCoordinator::Instance();
    if (touch.other->Self().layer != Layer::Player) return;  // its blows reach farther than its body
    const auto party = touch.other->GetInParent<PlayerController>();
    if (!party || party->IsRemote() || party->IsInvincible() || !run.WasRunning.Value()) return;
    const int damage = ToInt32(static_cast<float>(party->GetPartyHP()) * Share);
    party->SyncDamage({.Infos = {{.Damage = damage, .SourceType = DamageSourceType::Trap, .IsActiveKnockBack = true}}});
    run.Tallies.TellCaughtGimmick();
}

}
