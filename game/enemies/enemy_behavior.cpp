#include "game/enemies/enemy_behavior.h"

#include <algorithm>

#include "engine/physics/body.h"
#include "engine/rx/time.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/knock_back_manager.h"
#include "game/ingame/motion_controller_base.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(EnemyBehavior, BASE(CommonBehaviour), KnockBackManager, MotionController, WarnSFXParam, WarnDistance, WarnTime, ComeSpeed)

bool EnemyBehavior::IsKnockbacking() const { return KnockBackManager && KnockBackManager->IsKnockBacking(); }

void EnemyBehavior::Initialize(Orvane::EnemyController& controller)
{
    CommonBehaviour::Initialize(controller);
    KnockBackManager->StartKnockBackEvent()
        .Subscribe([this](const Orvane::KnockBackManager::KnockBackParameter& request) {
            _knockBackDistance = request.KnockbackDistance;
            _arc.Begin();
        })
        .AddTo(this);
}

void EnemyBehavior::Step()
{
    if (IsKnockbacking()) {
        KnockBackStep();
    } else if (WarnDistance > 0 && _phase != Phase::Coming && LaneMovement()) {
        Warn();
    }
    OnUpdatePosition();
}

float EnemyBehavior::GetTraverseSpeed() const
{
    if (IsKnockbacking() || _phase == Phase::Warning) return 0;
    return _phase == Phase::Coming ? ComeSpeed : CommonBehaviour::GetTraverseSpeed();
}

void EnemyBehavior::Warn()
{
    if (_phase == Phase::Walking) {
        const auto* movement = LaneMovement();
        if (!movement || movement->Position() - RunCoordinator::Instance().BasePosition() > WarnDistance) return;
        _phase = Phase::Warning;
        MotionController->PlayAction("warn", 0);
        PlaySFX(WarnSFXParam, life);
    }
    _warned += Time().delta;
    if (_warned < WarnTime) return;
    _phase = Phase::Coming;
    MotionController->PlayAction("run", 0);
}

// It ends when the distance is covered, wherever that is.
void EnemyBehavior::KnockBackStep()
{
    const float step = std::min(_arc.Step(Time().delta), _knockBackDistance - _currentKnockBackDistance);
    _currentKnockBackDistance += step;
    if (auto* movement = LaneMovement()) movement->Update(step);
    if (_currentKnockBackDistance < _knockBackDistance) return;
    _knockBackDistance = _currentKnockBackDistance = 0;
    KnockBackManager->Complete();
}

}
