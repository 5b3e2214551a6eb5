#pragma once

#include "engine/rx/subject.h"
#include "engine/rx/time.h"
#include "framework/app/behaviour.h"

namespace Orvane {

// How far and high a blow throws ordinary enemies: Configurations/KnockBackSettings.
struct KnockBackCalculator {
    float KnockbackWaitTime = 0;
    float KnockBackSpeed = 0;  // along the lane, away from the party
    float KnockBackMaxDistance = 0;
    float KnockBackMaxJumpPower = 0;  // upwards, at the start
    float FallSpeed = 0;              // what it loses of that in a second, and the fastest that it falls

    static const KnockBackCalculator& Instance();
};

// How it flies: up, and down again.
struct KnockBackArc {
    float SpeedY = 0;

    void Begin() { SpeedY = KnockBackCalculator::Instance().KnockBackMaxJumpPower; }
    float Step(float seconds);  // gives its way along the lane
};

// Tells an enemy's behaviour when a blow throws it back. Every member throws his own copy: all of them hear of the
// damage.
class KnockBackManager : public BrindleBehaviour {
public:
    struct KnockBackParameter {
        float KnockbackDistance = 0;
        int HitCount = 0;  // blows since it last stood
    };

    void KnockBack();  // another blow
    void Complete();   // its behaviour says that it stands again
    bool IsKnockBacking() const { return _isKnockBacking; }
    void SetKnockDefaultDistance(float newDistance) { DefaultDistance = newDistance > 0 ? newDistance : 0; }

    // The first blow. Heard by nobody yet.
    const Stream<Unit>& StartWaitKnockBackEvent() const { return _startWaitKnockBackEvent; }
    const Stream<KnockBackParameter>& StartKnockBackEvent() const { return _startKnockBackEvent; }  // each of them
    const Stream<Unit>& EndKnockBackEvent() const { return _endKnockBackEvent; }

private:
    float DefaultDistance = 0;
    int _totalKnockBackHitCount = 0;
    bool _isKnockBacking = false;
    Subject<Unit> _startWaitKnockBackEvent;
    Subject<KnockBackParameter> _startKnockBackEvent;
    Subject<Unit> _endKnockBackEvent;
};

}
