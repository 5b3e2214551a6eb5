/*
 * A thing to pick up that is given to one party only, though several may touch it at nearly the
 * same time. The touch changes nothing by itself: it sends a request to the host, who lets the
 * first one through and tells all members who has taken it. Effect, soothing, points and removal
 * then happen in that last call, on each member's side.
 */
#include <algorithm>

#include "engine/app/engine.h"
#include "engine/core/fields.h"
#include "engine/physics/collider.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/data/models/quest.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/motions/effect_manager.h"
#include "game/player/player_controller.h"
#include "game/run/field.h"
#include "game/run/layer.h"
#include "game/run/objects/gimmick.h"
#include "game/run/objects/points.h"
#include "game/run/run_coordinator.h"
#include "game/run/skill_gifts.h"
#include "game/state/gv.h"

namespace Orvane {

// A scent that calms the boss. Two parties may reach for it at once: the host says who was first.
class RestAroma final : public Gimmick {
public:
    void RequestHostCheckRestAroma(const net::Sender& sender);  // to the host
    void CallGetRestAroma(std::int32_t taker);                  // from the host to all members

private:
    void Initialize() override;
    void OnTriggerEnter(const Touch& touch) override;

    Ref<Entity> BreakEffect;
    float EffectTime = 1;
    Vector3 EffectPosition;  // from who has taken it
    bool isGetRestAroma = false;
};

FIELDS(RestAroma, BreakEffect, EffectTime, EffectPosition)
CALLS(Anybody, RestAroma, RequestHostCheckRestAroma)
CALLS(Host, RestAroma, CallGetRestAroma)

void RestAroma::Initialize()
{
    Gimmick::Initialize();
    Field::SetUpdateMode(Self(), Field::UpdateMode::Relative);
    isGetRestAroma = false;
}

void RestAroma::OnTriggerEnter(const Touch& touch)
{
    // Only the member whose own party touches it asks, so that one touch isn't reported by
    // everybody who sees it.
    if (touch.other->Self().layer != Layer::Player || !OwnParty(touch.other)) return;
    Call<&RestAroma::RequestHostCheckRestAroma>(net::To::Host);
}

void RestAroma::RequestHostCheckRestAroma(const net::Sender& sender)
{
    // The order matters: the flag is set only on the host. The first request finds false and goes
    // on; a later one finds true and ends here.
    if (!RunCoordinator::Instance().Netplay().IsHost() || std::exchange(isGetRestAroma, true)) return;
    Call<&RestAroma::CallGetRestAroma>(net::To::AllInTurn, sender.number);
}

void RestAroma::CallGetRestAroma(std::int32_t taker)
{
    auto& run = RunCoordinator::Instance();
    const auto boss = EnemyManager::Instance().Target.Value();
    const auto mind = boss ? boss->Get<BossCustomizableBehaviour>() : Ref<BossCustomizableBehaviour>();
    const auto& players = run.Players();
    const auto party =
        std::ranges::find_if(players, [taker](const auto& one) { return one && one->PlayerNum() == taker; });
    // The taker may not be among the players any more. Then effect and soothing are left out, but
    // points, event and removal still follow, so it doesn't stay behind on one side.
    if (party != players.end()) {
        const Vector3 at = (*party)->Place().WorldPosition() + EffectPosition;
        EffectManager::Instance().PlayEffect(at, BreakEffect, EffectTime, &(*party)->Self());
        // Runs only where the taker is one's own player. The second argument is true if the boss
        // has any anger now; without a boss it is false.
        if (party->Get() == run.MyPlayer().Get()) Own<SkillGifts>().Soothe(**party, mind && mind->AngerRateValue() > 0);
    }
    const auto quest = gv::Instance().SelectedQuest;
    if (boss && quest && quest->Type == Models::QuestType::Boss) Score(Points::Lift, boss->Place().WorldPosition());
    run.Events.OfferedEvent.OnNext(1);
    DestroySelf();
}

}
