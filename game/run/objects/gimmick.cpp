#include "game/run/objects/gimmick.h"

#include "engine/physics/collider.h"
#include "game/player/player_controller.h"
#include "game/run/field.h"
#include "game/run/in_game_loader.h"
#include "game/run/layer.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

namespace {

constexpr float Life_Distance = 30;  // behind the own pace maker, who runs where the world begins

}

// ---- Shared by all ----

// The generator sets it up when its turn comes; until then it isn't there.
void Gimmick::OnNetplayInstantiate(const net::Sender&)
{
    Self().SetActive(false);
    RunCoordinator::Instance().Events.SpawnGimmickEvent.OnNext(&View());
}

void Gimmick::Initialize()
{
    const auto& stage = RunCoordinator::Instance().StageRoot();
    Place().SetWorldPosition(Place().WorldPosition() + stage.place.WorldPosition());
}

void Gimmick::OnPhysicsStep()
{
    const auto& run = RunCoordinator::Instance();
    if (!run.WasRunning.Value() || run.IsGameOver()) return;
    if (Place().WorldPosition().z < -Life_Distance) {
        Leave();
    } else {
        OnFixedUpdate();
    }
}

void Gimmick::DestroySelf()
{
    if (!IsRemote()) View().Destroy();
}

// ---- What one picks up ----

void RewardGimmick::RewardInitialize(int spawnerID)
{
    instanceID = spawnerID;
    Initialize();
    Field::SetUpdateMode(Self(), Field::UpdateMode::Relative);
}

void RewardGimmick::OnTriggerEnter(const Touch& touch)
{
    if (touch.other->Self().layer == Layer::Player && OwnParty(touch.other)) OnHit();
}

void RewardGimmick::OnHit() { RunCoordinator::Instance().Events.OnGetRewardLocal.OnNext(instanceID); }

void RewardGimmick::OnFixedUpdate()
{
    if (!RunCoordinator::Instance().Tallies.IsTaken(instanceID)) return;
    OnGet();
    Destroy();
}

void RewardGimmick::Destroy() { RunCoordinator::Instance().Loader().NetworkObjectPool().Destroy(Self()); }

Ref<PlayerController> OwnParty(const Ref<Collider>& collider)
{
    const auto party = collider->GetInParent<PlayerController>();
    return party && !party->IsRemote() ? party : Ref<PlayerController>();
}

}
