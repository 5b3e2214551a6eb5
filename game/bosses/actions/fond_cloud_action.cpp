#include <algorithm>

#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "engine/scenery/world_sprite.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/bosses/pounce_shadow.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/enemies/enemy_controller.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// He brings bad weather to whatever he likes, and he likes whoever stays with him. A cloud gathers above the lane where
// the party strikes him, and grows while somebody is below it: first by the lane towards the middle, then by the one on
// its other side. Then it rains on as much ground as its shadow covers, so whoever leaves in time needs only a step. If
// he gets defenceless before that, the cloud is gone.
class FondCloudAction final : public LineAttackAction {
private:
    Stream<bool> SkillAction(const ActionParam&, const Models::SkillData& skill) override { return Gather(skill); }
    Flow<bool> Gather(Models::SkillData skill);
    void Grow(float left);    // seconds until it rains
    void Spread(float left);  // likewise
    void Drift(float size);   // towards what it covers now
    std::vector<EnemyAttackRange> Below() const;
    bool IsBelow(int lane) const { return lane >= _first && lane <= _last; }
    bool IsCalledOff() const;

    Ref<engine::WorldSprite> Cloud;
    Ref<PounceShadow> Shadow;
    float Height = 3.3f;
    float GatherTime = 1.9f;
    float GrowTime = 0.5f;  // of it, below the cloud, for each lane
    float RainTime = 0.7f;
    int _own = 0, _first = 0, _last = 0;  // lanes
};

FIELDS(FondCloudAction, BASE(LineAttackAction), Cloud, Shadow, Height, GatherTime, GrowTime, RainTime)

Flow<bool> FondCloudAction::Gather(Models::SkillData skill)
{
    const Ref<PlayerController> party = RunCoordinator::Instance().MyPlayer();
    if (!party || IsCalledOff()) co_return true;
    const float size = Cloud->Size;
    const Scoped end(Subscription::Of([this, size] {
        Cloud->Size = size;
        Cloud->Self().SetActive(false);
        Shadow->Self().SetActive(false);
    }));
    _own = _first = _last = party->CurrentLaneIndex();
    Spread(GatherTime + Times().StartHitTime);
    Cloud->Size = 0;
    Cloud->Place().SetWorldPosition(Shadow->Place().WorldPosition() + Vector3::Up * Height);
    Cloud->Self().SetActive(true);
    float below = 0;
    for (float since = 0; since < GatherTime; since += Time().delta) {
        if (IsCalledOff()) co_return true;
        if (party && IsBelow(party->CurrentLaneIndex())) below += Time().delta;
        if (below >= GrowTime) {
            below = 0;
            Grow(GatherTime - since + Times().StartHitTime);
        }
        Drift(size);
        co_await NextFrame();
    }
    const Scoped rain(LineAttackAction::SkillAction(CreateParam(Below()), skill).Subscribe([](bool) {}));
    for (float since = 0; since < Times().StartHitTime + RainTime && !IsCalledOff(); since += Time().delta) {
        Drift(size);
        co_await NextFrame();
    }
    co_return true;
}

void FondCloudAction::Grow(float left)
{
    const int lanes = PlayerLaneCount(LaneMovement()), inwards = 2 * _own < lanes ? 1 : -1;
    const int next = _own + (_first == _last ? inwards : -inwards);
    if (next < 0 || next >= lanes || IsBelow(next)) return;
    _first = std::min(_first, next);
    _last = std::max(_last, next);
    Spread(left);
}

void FondCloudAction::Spread(float left)
{
    const auto offset = LaneOffsetTo(_first, LaneMovement());
    if (!offset) return;
    const auto width = static_cast<std::int16_t>(_last - _first + 1);
    const auto area = AreaOf({.LaneOffset = *offset, .LineOffset = 1, .Width = width, .Depth = 3}, LaneMovement());
    if (!area) return;
    PlayAttackSFX(ActionSFXParam);
    Shadow->Grow(area->center, area->width, left, Times().StartHitTime);
}

void FondCloudAction::Drift(float size)
{
    constexpr float pace = 9;
    const float share = std::min(1.0f, pace * Time().delta);
    const float full = size * (1 + static_cast<float>(_last - _first) / 2);  // the party stays in sight
    Cloud->Size = Lerp(Cloud->Size, full, share);
    const Vector3 at = Cloud->Place().WorldPosition();
    Cloud->Place().SetWorldPosition({Lerp(at.x, Shadow->Place().WorldPosition().x, share), at.y, at.z});
}

std::vector<EnemyAttackRange> FondCloudAction::Below() const
{
    std::vector<EnemyAttackRange> ground;
    for (int lane = _first; lane <= _last; ++lane) {
        const auto offset = LaneOffsetTo(lane, LaneMovement());
        if (offset) ground.push_back({.LaneOffset = *offset, .LineOffset = 1, .Depth = 3});
    }
    return ground;
}

bool FondCloudAction::IsCalledOff() const
{
    const auto boss = GetInParent<BossCustomizableBehaviour>();
    return Enemy().IsDead() || !boss || boss->Shields().AreDefenceless() ||
           boss->CurrentState().Value() == BehaviourState::Stun;
}

}
