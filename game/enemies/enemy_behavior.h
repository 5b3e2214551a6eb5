#pragma once

#include "game/enemies/ai/common_behaviour.h"
#include "game/enemies/knock_back_manager.h"
#include "game/sound/sfx_param.h"

namespace Orvane {

class MotionControllerBase;

// A plain enemy: it walks, and is thrown back when it is hit, as far as its knock-back says. Before it meets the party
// it stops to warn, and then comes on at another speed.
class EnemyBehavior : public CommonBehaviour {
public:
    DamageSourceType GetDamageSourceType() const override { return DamageSourceType::Zako; }
    bool IsKnockbacking() const override;
    void Initialize(Orvane::EnemyController& controller) override;
    void Step() override;
    float GetTraverseSpeed() const override;
    float GetSpeedY() const override { return IsKnockbacking() ? _arc.SpeedY : CommonBehaviour::GetSpeedY(); }

private:
    enum class Phase { Walking, Warning, Coming };

    void KnockBackStep();
    void Warn();

    Ref<Orvane::KnockBackManager> KnockBackManager;
    Ref<MotionControllerBase> MotionController;
    SFXParam WarnSFXParam;
    float WarnDistance = 0;  // before the party; 0: it never warns
    float WarnTime = 0;
    float ComeSpeed = 0;

    Phase _phase = Phase::Walking;
    float _warned = 0;  // seconds
    float _knockBackDistance = 0;
    float _currentKnockBackDistance = 0;
    KnockBackArc _arc;
};

}
