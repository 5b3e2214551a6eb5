/*
 * Moves an enemy to a distance from the party's forward limit, walking or jumping, and holds it
 * there while that limit moves on. Both coroutines share their progress with an updater that they
 * put into the behaviour: the updater moves the enemy, and the coroutine polls the progress to
 * time motions, sounds and effects. The updater stays in place when the coroutine ends, which is
 * what keeps the distance afterwards.
 */
#include "game/enemies/ai/move_actions.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/particle_system.h"
#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "game/combat/wire_enum.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/enemy_controller.h"
#include "game/motions/motion_controller_base.h"
#include "game/run/pace_maker.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(MoveActionParam, Place, TargetRelativeDistance, ActionTime)
FIELDS(MoveActionBase, actionParam)
FIELDS(MoveAction, BASE(MoveActionBase), StartMotionName, StartMotionSFXParam, StartEffect, LoopMotionName,
       LoopMotionSFXParam, EndMotionName, EndMotionSFXParam, EndEffect)
FIELDS(JumpMoveAction, BASE(MoveActionBase), JumpMotionName, JumpMotionSFXParam, FallMotionName, FallMotionSFXParam,
       JumpEffect, JumpCurve)

void Write(net::Writer& writer, const MoveActionParam& param)
{
    WriteEnum(writer, param.Place);
    writer.Float(param.TargetRelativeDistance);
    writer.Float(param.ActionTime);
    // Read takes these two bytes off again, so both functions must keep the same fields in the
    // same order.
    writer.Int16(0);
}

void Read(net::Reader& reader, MoveActionParam& param)
{
    ReadEnum(reader, param.Place);
    param.TargetRelativeDistance = net::ReadSound(reader);
    param.ActionTime = net::ReadSound(reader);
    reader.Int16();
}

namespace {

void PlayEffect(const Ref<Entity>& effect)
{
    const auto particles = effect ? effect->GetInChildren<ParticleSystem>() : Ref<ParticleSystem>();
    if (particles) particles->Restart();
}

// The host's word may have put him where there is no lane.
float PositionOf(const CustomizableBehaviour& behaviour)
{
    const auto* movement = behaviour.LaneMovement();
    if (!movement) throw InvalidOperationException("who is off the lanes can't walk along them");
    return movement->Position();
}

float ForwardLimit() { return RunCoordinator::Instance().PaceMakerManager().ForwardLimitPosition(); }

// Leads an enemy to its distance, and holds it there until another leads it. Who is stunned stays behind, but never so
// far that the party would vanish behind him: a rush may keep it waiting.
class Approach {
public:
    // The start is kept as a distance from the limit, not as a place: at 130 with the limit at 100
    // it is 30.
    Approach(CustomizableBehaviour& behaviour, const MoveActionParam& param)
        : _behaviour(&behaviour), _param(param), _start(PositionOf(behaviour) - ForwardLimit())
    {
        constexpr float near = 0.5f;  // who is there already doesn't run on the spot
        _isNear = std::abs(_param.TargetRelativeDistance - _start) < near;
        // Without time the progress is 1 from the beginning, so the first update that isn't held
        // puts him right at his distance.
        if (_isNear) _param.ActionTime = 0;
    }
    bool IsThere() const { return _behaviour && _body; }  // else he has been taken away in this very frame
    // A time of 0 counts as complete and is never divided by.
    float Progress() const { return _param.ActionTime > 0 ? Clamp01(_elapsed / _param.ActionTime) : 1; }
    bool IsComplete() const { return Progress() >= 1; }
    bool IsNear() const { return _isNear; }
    bool IsHeld() const { return _behaviour->CurrentState().Value() == BehaviourState::Stun; }

    void Update(float seconds)
    {
        // His time stands still while he is stunned. Afterwards he goes on from the distance he
        // had reached, even if the limit has come nearer meanwhile.
        if (IsHeld()) return FallBehind();
        _elapsed += seconds;
        // From 30 to 10 in 4 seconds, he is 25 before the limit after the first second, wherever
        // the limit is by then.
        MoveTo(engine::Lerp(_start, _param.TargetRelativeDistance, Progress()));
    }
    void ForceComplete()  // also as the run or he himself ends, when there is no line or nobody to move any more
    {
        if (IsThere() && !IsComplete() && RunCoordinator::TryInstance()) MoveTo(_param.TargetRelativeDistance);
    }

protected:
    void FallBehind() const
    {
        constexpr float nearest = 6;
        // At 4 before the limit he is pushed out to 6; at 20 he is left where he is, and the limit
        // comes up to him.
        if (PositionOf(*_behaviour) - ForwardLimit() < nearest) MoveTo(nearest);
    }
    void MoveTo(float distance) const { _behaviour->LaneMovement()->ForceMove(ForwardLimit() + distance); }

    Ref<CustomizableBehaviour> _behaviour;
    // Initialised through _behaviour, so it must stay declared after it.
    Ref<EnemyController> _body{&_behaviour->EnemyController()};
    MoveActionParam _param;
    float _elapsed = 0;

private:
    float _start;
    bool _isNear = false;
};

Stream<Unit> Until(Function<bool()> isSo) { return Poll(std::move(isSo)).IsTrue().First().ToUnit(); }

}

// ---- Walking ----

Flow<bool> MoveAction::Walk(MoveActionParam param)
{
    auto& behaviour = Parent();
    const auto approach = std::make_shared<Approach>(behaviour, param);
    const auto lead = [&behaviour, approach] {
        behaviour.OverrideLaneMovementUpdater([approach] { approach->Update(Time().delta); });
        behaviour.OverridePointer([movement = behaviour.LaneMovement()] { return movement->CurrentCoord(); });
    };
    // Made before the first wait, so it also covers a walk that is broken off in its start motion:
    // he goes idle and is set at his target at once.
    const Scoped end(Subscription::Of([approach, view = View()] {
        if (view && approach->IsThere()) view->PlayAction("idle", -1);
        approach->ForceComplete();
    }));
    PlayAttackSFX(StartMotionSFXParam);
    co_await PlayAndWait(StartMotionName, 1);
    PlayEffect(StartEffect);
    // Only from here on does his time count, since nothing updates the approach during the start
    // motion.
    lead();

    PlayAttackSFX(LoopMotionSFXParam);
    View()->PlayAction(LoopMotionName, 1);
    // IsThere is asked first, so one who has been taken away never counts as arrived.
    co_await Until([approach] { return approach->IsThere() && approach->IsComplete(); });
    PlayEffect(EndEffect);

    PlayAttackSFX(EndMotionSFXParam);
    co_await PlayAndWait(EndMotionName, 1);
    co_return true;
}

// ---- Jumping ----

namespace {

// An approach that also yields the speeds of a jump, sideways and upwards. Its Update hides the
// one of Approach and isn't virtual, so it must be called on a Leap.
class Leap final : public Approach {
public:
    Leap(CustomizableBehaviour& behaviour, const MoveActionParam& param, const Curve& curve)
        : Approach(behaviour, param), _curve(curve)
    {
    }
    float SpeedX() const { return _speedX; }
    // After a cut-off, ground below is enough to stop him, even if Update never saw him leave it.
    float SpeedY() const { return _isLanded || (_isCutOff && _behaviour->IsGrounded()) ? 0 : _speedY; }
    void CutOff()  // who is stunned on his way up comes down again
    {
        constexpr float fall = -11;
        ForceComplete();
        _isCutOff = true;
        _speedY = fall;
    }

    void Update(float seconds)
    {
        // Both speeds are divided by this time.
        if (seconds <= 0) return;
        if (IsHeld()) return FallBehind();
        const float before = _elapsed;
        // Closes a share of the sideways gap that grows with the progress before this step. With a
        // gap of 2, progress 0.5 and a step of 0.02 the speed is 50, which covers 1, half the gap.
        _speedX = (_behaviour->GetCurrentCoord().x - _behaviour->Place().WorldPosition().x) * Progress() / seconds;
        Approach::Update(seconds);
        Rise(before, seconds);
        // He still stands on the ground as he takes off, so ground counts as a landing only once
        // he has been seen without it.
        _hasLeft |= !_behaviour->IsGrounded();
        _isLanded |= _hasLeft && _behaviour->IsGrounded();
    }

private:
    // Beyond its last key the speed stays, until there is ground.
    void Rise(float before, float seconds)
    {
        const float end = _curve.Length();
        if (before >= end) return;
        const float now = std::min(_elapsed, end);
        // The curve gives heights, so its slope over the step is the speed. The last step is
        // divided only by its part before the end: from 0.99 with an end at 1 and a step of 0.02,
        // by 0.01. Otherwise the speed that stays on would be too small.
        _speedY = (_curve.Evaluate(now) - _curve.Evaluate(before)) / (_elapsed > end ? end - before : seconds);
    }

    Curve _curve;
    float _speedX = 0;
    float _speedY = 0;
    bool _hasLeft = false;
    bool _isLanded = false;
    bool _isCutOff = false;
};

}

Flow<bool> JumpMoveAction::Jump(MoveActionParam param)
{
    auto& behaviour = Parent();
    const auto leap = std::make_shared<Leap>(behaviour, param, JumpCurve);
    // Runs at each end of the coroutine. After a whole jump he is on the ground and SpeedY still
    // gives 0; broken off in the air, he is set at his distance and falls.
    const Scoped end(Subscription::Of([leap] { leap->CutOff(); }));
    // Null for a behaviour without two places; the Place of the parameter is then ignored.
    auto* amphitheater = dynamic_cast<IAmphitheater*>(&behaviour);
    // Already near and in the right place, he doesn't jump; the updater is still needed to hold
    // him there.
    if (leap->IsNear() && (!amphitheater || amphitheater->CurrentPlace() == param.Place)) {
        behaviour.OverrideLaneMovementUpdater([leap] { leap->Update(Time().delta); });
        co_return true;
    }
    PlayAttackSFX(JumpMotionSFXParam);
    co_await PlayAndWait(JumpMotionName, 1);
    PlayEffect(JumpEffect);
    behaviour.OverrideLaneMovementUpdater([leap] { leap->Update(Time().delta); });
    behaviour.OverridePointer([movement = behaviour.LaneMovement()] { return movement->CurrentCoord(); });
    behaviour.OverrideUpdaterX([leap] { return leap->SpeedX(); });
    behaviour.OverrideUpdaterY([leap] { return leap->SpeedY(); });

    // The lane changes at take-off, but the place only at half the time, with SetPlace below.
    if (amphitheater && amphitheater->CurrentPlace() != param.Place) {
        const bool isToCenter = param.Place == AmphitheaterPlace::Center;
        behaviour.ChangeLane(isToCenter ? LaneGroupAnchor::Direction::Left : LaneGroupAnchor::Direction::Right);
    }
    co_await Until([leap] { return leap->IsThere() && leap->Progress() >= 0.5f; });
    PlayAttackSFX(FallMotionSFXParam);
    if (amphitheater) amphitheater->SetPlace(param.Place);
    View()->PlayAction(FallMotionName, -1);
    // The time and the curve are set separately, so he may reach his distance while still in the
    // air, or touch ground too early. Both must hold.
    co_await Until([leap, &behaviour] { return leap->IsThere() && leap->IsComplete() && behaviour.IsGrounded(); });
    co_return true;
}

}
