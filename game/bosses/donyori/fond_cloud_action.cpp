#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "engine/scenery/world_sprite.h"
#include "game/bosses/actions/perform.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/bosses/pounce_shadow.h"
#include "game/bosses/weakness_point.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/enemies/enemy_controller.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// ドンヨリ brings bad weather to whatever he likes, and he likes whoever stays with him. A cloud hangs above the lane
// where the party strikes his shields, comes along when it strikes on elsewhere, and grows with the blows: first by the
// lane towards the middle, then by the one on its other side. It swells and darkens, and not a drop falls; then it
// rains on as much ground as its shadow covers, so whoever leaves in time needs only a step. If he gets defenceless
// before that, the cloud is gone. The first one is told early and wets nobody much.
class FondCloudAction final : public LineAttackAction {
private:
    Stream<bool> SkillAction(const ActionParam&, const Models::SkillData& skill) override { return Gather(skill); }
    Flow<bool> Gather(Models::SkillData skill);
    bool Cover(int own, int blows);      // whether that is other ground than before
    void Spread(float left, float red);  // seconds until it rains, and for which the ground tells
    void Drift(float size, float full);  // towards what it covers now; so much of its rain is in it
    ActionParam Ground(float red) const;
    bool IsCalledOff() const;

    Ref<engine::WorldSprite> Cloud;
    Ref<PounceShadow> Shadow;
    Ref<EnemySkillAction> FirstRain;
    float Height = 3.3f;
    float RainTime = 0.7f;
    int GrowBlows = 2;          // for each lane
    int _first = 0, _last = 0;  // lanes
};

FIELDS(FondCloudAction, BASE(LineAttackAction), Cloud, Shadow, FirstRain, Height, RainTime, GrowBlows)

Flow<bool> FondCloudAction::Gather(Models::SkillData skill)
{
    const Ref<PlayerController> party = RunCoordinator::Instance().MyPlayer();
    const auto boss = GetInParent<BossCustomizableBehaviour>();
    if (!party || IsCalledOff()) co_return true;
    const float size = Cloud->Size;
    const Scoped end(Subscription::Of([this, size] {
        Cloud->Size = size;
        Cloud->Self().SetActive(false);
        Shadow->Self().SetActive(false);
    }));
    int own = party->CurrentLaneIndex(), struck = 0;
    Life blows;
    for (const auto& shield : boss->Shields().All()) {
        shield->Struck()
            .Subscribe([&, at = shield](Unit) {
                const float aside = at->Place().WorldPosition().x - party->Place().WorldPosition().x;
                if (std::abs(aside) > LaneWidth / 2) return;  // a skill, from afar
                own = party->CurrentLaneIndex();
                ++struck;
            })
            .AddTo(blows);
    }
    const float rains = Times().StartHitTime, red = rains - MarkAfter(Times().StartAoETime, rains);
    Cover(own, 0);
    Spread(rains, red);
    Cloud->Size = 0;
    Cloud->Place().SetWorldPosition(Shadow->Place().WorldPosition() + Vector3::Up * Height);
    Cloud->Self().SetActive(true);
    for (float since = 0; since < rains - red; since += Time().delta) {
        if (IsCalledOff()) co_return true;
        if (Cover(own, struck)) Spread(rains - since, red);
        Drift(size, since / rains);
        co_await NextFrame();
    }
    blows.Clear();
    const auto ground = Ground(red);
    const bool isFirst = TimesDone() == 1 && IsOther(FirstRain);
    const Scoped rain(
        (isFirst ? Perform(*FirstRain, ground) : LineAttackAction::SkillAction(ground, skill)).Subscribe([](bool) {}));
    for (float since = 0; since < red + RainTime && !IsCalledOff(); since += Time().delta) {
        Drift(size, since < red ? 1 - (red - since) / rains : 1 - (since - red) / RainTime);
        co_await NextFrame();
    }
    co_return true;
}

bool FondCloudAction::Cover(int own, int blows)
{
    const int lanes = PlayerLaneCount(LaneMovement()), grown = blows / GrowBlows;
    const bool isLeft = 2 * own < lanes;
    const int first = std::max(own - (grown > (isLeft ? 1 : 0)), 0);
    const int last = std::min(own + (grown > (isLeft ? 0 : 1)), lanes - 1);
    const std::pair before(std::exchange(_first, first), std::exchange(_last, last));
    return before != std::pair(first, last);
}

void FondCloudAction::Spread(float left, float red)
{
    const auto offset = LaneOffsetTo(_first, LaneMovement());
    if (!offset) return;
    const auto width = static_cast<std::int16_t>(_last - _first + 1);
    const auto area = AreaOf({.LaneOffset = *offset, .LineOffset = 1, .Width = width, .Depth = 3}, LaneMovement());
    if (!area) return;
    PlayAttackSFX(ActionSFXParam);
    Shadow->Grow(area->center, area->width, left, red);
}

void FondCloudAction::Drift(float size, float full)
{
    constexpr float pace = 9, swells = 0.3f;
    constexpr engine::Color heavy{0.42f, 0.5f, 0.7f, 1};
    const float share = std::min(1.0f, pace * Time().delta);
    const float wide = size * (1 + static_cast<float>(_last - _first) / 2);  // the party stays in sight
    Cloud->Size = Lerp(Cloud->Size, wide * (1 + swells * full), share);
    Cloud->Color = {Lerp(1.0f, heavy.r, full), Lerp(1.0f, heavy.g, full), Lerp(1.0f, heavy.b, full), 1};
    const Vector3 at = Cloud->Place().WorldPosition();
    Cloud->Place().SetWorldPosition({Lerp(at.x, Shadow->Place().WorldPosition().x, share), at.y, at.z});
}

ActionParam FondCloudAction::Ground(float red) const
{
    std::vector<EnemyAttackRange> ground;
    for (int lane = _first; lane <= _last; ++lane) {
        const auto offset = LaneOffsetTo(lane, LaneMovement());
        if (offset) ground.push_back({.LaneOffset = *offset, .LineOffset = 1, .Depth = 3});
    }
    auto param = CreateParam(std::move(ground)).Read<LineAttackParam>();
    param.StartAoETime = 0;
    param.StartEffectTime = param.StartHitTime = red;
    return ActionParam::Of(param);
}

bool FondCloudAction::IsCalledOff() const
{
    const auto boss = GetInParent<BossCustomizableBehaviour>();
    return Enemy().IsDead() || !boss || boss->Shields().AreDefenceless() ||
           boss->CurrentState().Value() == BehaviourState::Stun;
}

}
