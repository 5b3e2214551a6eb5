#include "game/player/attack_range.h"

#include <algorithm>

#include "engine/rx/time.h"
#include "game/enemies/enemy_controller.h"
#include "game/run/layer.h"

namespace Orvane {

FIELDS(AttackRange, Range, _attackCollider)

namespace {

// Blows at the dead would leave the one behind them unharmed.
bool IsTarget(const Ref<Collider>& found)
{
    const auto body = found->AttachedBody();
    if (!body || body->Self().tag != "Attackable") return false;
    const auto enemy = body->Get<EnemyController>();
    return !enemy || !enemy->IsDead();
}

}

bool AttackRange::HasTarget() const
{
    constexpr auto layers = LayerBit(Layer::Enemy) | LayerBit(Layer::Obstacle) | LayerBit(Layer::Gate);
    const auto turn = Place().WorldRotation();
    const auto space = Shape::Of(Place().WorldPosition() + turn * Range.center, Range.Extents(), turn);
    return std::ranges::any_of(Physics::Instance().Overlap(space, layers), IsTarget);
}

void AttackRange::Strike(int judgeFrames, int openFrames) { _blow = Open(judgeFrames, openFrames).Subscribe(); }

// One that is still open closes for a frame: only a new touch is a new hit. Where frames are long it stays for fewer of
// them: after its IntervalHitter's 0.2 seconds one blow would hit twice.
Flow<Unit> AttackRange::Open(int judgeFrames, int openFrames)
{
    co_await Frames(judgeFrames);
    if (_isLive) {
        SetLive(false);
        co_await NextFrame();
    }
    SetLive(true);
    constexpr float longest = 0.15f;
    float open = 0;
    do {
        co_await NextFrame();
        open += Time().delta;
    } while (openFrames-- > 0 && open + Time().delta < longest);
    SetLive(false);
}

void AttackRange::SetLive(bool isLive)
{
    _isLive = isLive;
    _attackCollider->SetActive(isLive);
}

void AttackRange::OnDisable()  // another leads the party now
{
    _blow.Clear();
    if (_isLive) SetLive(false);
}

}
