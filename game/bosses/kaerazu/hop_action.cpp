#include <algorithm>
#include <utility>

#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// The little ones who sit on カエラズ can't wait: every now and then the topmost hops down onto the lane where the
// party is, and home again, and more often once his life runs low. Who has sent one away before it lands needn't mind
// it any more.
class HopAction final : public LineAttackAction {
private:
    Stream<bool> SkillAction(const ActionParam&, const Models::SkillData& skill) override { return HopOn(skill); }
    void OnSent(LineAttackObject& strike, const EnemyAttackRange&) override { _strike = &strike; }

    Flow<bool> HopOn(Models::SkillData skill)
    {
        const auto boss = GetInParent<BossCustomizableBehaviour>();
        const double began = Time().game;
        bool isLesson = LessonTime > 0 && TimesDone() == 1;
        co_await Timer(isLesson ? LessonTime : FirstTime);
        while (boss && Time().game < began + LastTime) {
            const double next = Time().game + (boss->IsInsanity() ? MadHopTime : HopTime);
            if (const auto hopper = Topmost()) co_await Hop(hopper, skill, std::exchange(isLesson, false));
            co_await Timer(std::max(0.0, next - Time().game));
        }
        co_return true;
    }

    Ref<Entity> Topmost() const
    {
        const auto& all = Sitting->Children();
        const auto top = std::find_if(all.rbegin(), all.rend(), [](const auto* one) { return one->IsActive(); });
        return top == all.rend() ? nullptr : *top;
    }

    Flow<Unit> Hop(Ref<Entity> hopper, Models::SkillData skill, bool isBeside)
    {
        constexpr float high = 2.2f;
        const auto party = RunCoordinator::Instance().MyPlayer();
        const int own = party ? party->CurrentLaneIndex() : 0,
                  inward = own < PlayerLaneCount(LaneMovement()) / 2 ? 1 : -1;
        const auto lane = party ? LaneOffsetTo(isBeside ? own + inward : own, LaneMovement()) : std::nullopt;
        if (!lane) co_return;
        const Scoped end(Subscription::Of([this, hopper, home = hopper->place.position] {
            if (hopper) hopper->place.position = home;
            if (_strike) _strike->ResetAttack();
        }));
        const Vector3 from = hopper->place.WorldPosition();
        const auto ground =
            CreateParam({{.LaneOffset = *lane, .LineOffset = 2, .Depth = 5}});  // wherever it runs there
        const Scoped sent(LineAttackAction::SkillAction(ground, skill).Subscribe([](bool) {}));
        if (!_strike) co_return;
        const Vector3 to{_strike->Place().WorldPosition().x, _strike->Place().WorldPosition().y,
                         party->Place().WorldPosition().z};
        const float lands = Times().StartHitTime, leaves = lands + SitTime;
        for (float since = 0; since < leaves + LeapTime; since += Time().delta) {
            if (!hopper) co_return;
            if (!hopper->IsActive()) {
                if (Spared && since < lands) Show(*Spared, to);
                co_return;
            }
            const float there = Clamp01((since - lands + LeapTime) / LeapTime);
            const float leans = Lean * Clamp01(since / LeanTime) * (1 - there);  // one sees who comes next, and whereto
            const float way = there + leans - Clamp01((since - leaves) / LeapTime);
            hopper->place.SetWorldPosition(Lerp(from, to, way) + Vector3::Up * (4 * high * way * (1 - way)));
            co_await NextFrame();
        }
    }

    static void Show(Entity& sign, const Vector3& at)
    {
        sign.place.SetWorldPosition(at);
        sign.SetActive(false);
        sign.SetActive(true);
    }

    Ref<Entity> Sitting;
    Ref<Entity> Spared;       // seen where one would have landed that was sent away before
    float LessonTime = 0;     // if given: until the very first, which comes down beside the party and only shows it
    float FirstTime = 0.5f;   // until the first,
    float LastTime = 4;       // and until none begins any more,
    float HopTime = 2;        // from one to the next,
    float MadHopTime = 1.6f;  // also then,
    float LeapTime = 0.45f;   // of each, there and back,
    float SitTime = 0.15f;    // and in between
    float Lean = 0.12f;       // of its way, out over the lane that it means,
    float LeanTime = 0.2f;    // before
    Ref<LineAttackObject> _strike;
};

FIELDS(HopAction, BASE(LineAttackAction), Sitting, Spared, LessonTime, FirstTime, LastTime, HopTime, MadHopTime,
       LeapTime, SitTime, Lean, LeanTime)

}
