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
// the party strikes him, and grows as long as somebody is below it: first by the lane towards the middle, then by the
// one on its other side. Then it rains on as much ground as its shadow covers, so whoever leaves in time needs only a
// step. If he gets defenceless before that, the cloud is gone.
class FondCloudAction final : public LineAttackAction {
private:
    Stream<bool> SkillAction(const ActionParam&, const Models::SkillData& skill) override { return Gather(skill); }
    Flow<bool> Gather(Models::SkillData skill);
    Flow<bool> Hang(float seconds);  // false: there is nobody left whose cloud it is
    void Spread(float left);         // seconds until it rains
    std::vector<EnemyAttackRange> Below() const;
    bool IsBelow(int lane) const { return lane >= _first && lane <= _last; }
    bool IsCalledOff() const;

    Ref<engine::WorldSprite> Cloud;
    Ref<PounceShadow> Shadow;
    float GrowTime = 0.7f;  // for each lane,
    float RainTime = 0.7f;  // and for the rain itself
    int _first = 0, _last = 0;
    float _size = 0;  // of the cloud above a single lane
};

FIELDS(FondCloudAction, BASE(LineAttackAction), Cloud, Shadow, GrowTime, RainTime)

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
    const int own = party->CurrentLaneIndex(), lanes = PlayerLaneCount(LaneMovement());
    const int inwards = 2 * own < lanes ? 1 : -1;
    constexpr int grows = 2;
    _size = size;
    _first = _last = own;
    Cloud->Size = 0;
    Cloud->Self().SetActive(true);
    for (int left = grows; left >= 0; --left) {
        Spread(static_cast<float>(left + 1) * GrowTime + Times().StartHitTime);
        if (!co_await Hang(GrowTime)) co_return true;
        if (left == 0 || !party || !IsBelow(party->CurrentLaneIndex())) continue;
        const int next = std::clamp(_first == _last ? own + inwards : own - inwards, 0, lanes - 1);
        _first = std::min(_first, next);
        _last = std::max(_last, next);
    }
    const Scoped rain(LineAttackAction::SkillAction(CreateParam(Below()), skill).Subscribe([](bool) {}));
    co_await Hang(Times().StartHitTime + RainTime);
    co_return true;
}

Flow<bool> FondCloudAction::Hang(float seconds)
{
    constexpr float pace = 9;
    for (float since = 0; since < seconds; since += Time().delta) {
        if (IsCalledOff()) co_return false;
        const float full = _size * (1 + static_cast<float>(_last - _first) / 2);  // the party stays in sight
        const float share = std::min(1.0f, pace * Time().delta);
        Cloud->Size = Lerp(Cloud->Size, full, share);
        const Vector3 at = Cloud->Place().WorldPosition();
        Cloud->Place().SetWorldPosition({Lerp(at.x, Shadow->Place().WorldPosition().x, share), at.y, at.z});
        co_await NextFrame();
    }
    co_return true;
}

void FondCloudAction::Spread(float left)
{
    const auto offset = LaneOffsetTo(_first, LaneMovement());
    const auto width = static_cast<std::int16_t>(_last - _first + 1);
    const auto area = offset
                          ? AreaOf({.LaneOffset = *offset, .LineOffset = 1, .Width = width, .Depth = 3}, LaneMovement())
                          : std::nullopt;
    if (!area || (Shadow->Self().IsActive() && Shadow->Place().WorldPosition().x == area->center.x)) return;
    PlayAttackSFX(ActionSFXParam);
    Shadow->Grow(area->center, area->width, left, Times().StartHitTime);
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
