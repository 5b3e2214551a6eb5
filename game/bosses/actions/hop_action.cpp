#include <algorithm>

#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// Whoever sits on him can't wait: every now and then the topmost hops down onto the lane where the party is, and home
// again. Only the first one stays. Who has sent one away before it lands needn't mind it any more.
class HopAction final : public LineAttackAction {
private:
    Stream<bool> SkillAction(const ActionParam&, const Models::SkillData& skill) override { return HopOn(skill); }
    void OnSent(LineAttackObject& strike, const EnemyAttackRange&) override { _strike = &strike; }

    Flow<bool> HopOn(Models::SkillData skill)
    {
        co_await Timer(FirstTime);
        for (int i = 0; i < Hops; ++i) {
            const double next = Time().game + HopTime;
            if (const auto hopper = Topmost()) co_await Hop(hopper, skill);
            co_await Timer(std::max(0.0, next - Time().game));
        }
        co_return true;
    }

    Ref<Entity> Topmost() const
    {
        const auto& all = Sitting->Children();
        for (std::size_t i = all.size(); i > 1; --i) {
            if (all[i - 1]->IsActiveSelf()) return all[i - 1];
        }
        return {};
    }

    Flow<Unit> Hop(Ref<Entity> hopper, Models::SkillData skill)
    {
        constexpr float high = 2.2f;
        const auto party = RunCoordinator::Instance().MyPlayer();
        const auto lane = party ? LaneOffsetTo(party->CurrentLaneIndex(), LaneMovement()) : std::nullopt;
        if (!lane) co_return;
        const Scoped end(Subscription::Of([this, hopper, home = hopper->place.position] {
            if (hopper) hopper->place.position = home;
            if (_strike) _strike->ResetAttack();
        }));
        const Vector3 from = hopper->place.WorldPosition();
        const auto ground = CreateParam({{.LaneOffset = *lane, .LineOffset = 2, .Depth = 5}});  // wherever it runs there
        const Scoped sent(LineAttackAction::SkillAction(ground, skill).Subscribe([](bool) {}));
        if (!_strike) co_return;
        const Vector3 to{_strike->Place().WorldPosition().x, _strike->Place().WorldPosition().y,
                         party->Place().WorldPosition().z};
        const float lands = Times().StartHitTime, leaves = lands + SitTime;
        for (float since = 0; since < leaves + LeapTime; since += Time().delta) {
            if (!hopper || !hopper->IsActiveSelf()) co_return;
            const float there = Clamp01((since - lands + LeapTime) / LeapTime);
            const float way = there - Clamp01((since - leaves) / LeapTime);
            hopper->place.SetWorldPosition(Lerp(from, to, way) + Vector3::Up * (4 * high * way * (1 - way)));
            co_await NextFrame();
        }
    }

    Ref<Entity> Sitting;
    int Hops = 2;
    float FirstTime = 0.5f;  // until the first,
    float HopTime = 2;       // from one to the next,
    float LeapTime = 0.5f;   // of each, there and back,
    float SitTime = 0.2f;    // and in between
    Ref<LineAttackObject> _strike;
};

FIELDS(HopAction, BASE(LineAttackAction), Sitting, Hops, FirstTime, HopTime, LeapTime, SitTime)

}
