#pragma once

#include "engine/rx/subject.h"
#include "framework/app/behaviour.h"

namespace Orvane {

// An attack that strikes again and again as long as it touches.
class IIntervalHitter {
public:
    virtual ~IIntervalHitter() = default;
    virtual float GetInterval() const = 0;  // seconds
};

class IntervalHitter : public BrindleBehaviour, public IIntervalHitter {
public:
    float GetInterval() const override { return HitInterval; }

private:
    float HitInterval = 0;
};

// Turns the attacks that stay within its object into single hits: one at once, then one each interval. Who leaves and
// is back before his next one keeps his rhythm.
class IntervalHitManager : public BrindleBehaviour {
public:
    const Stream<Ref<Collider>>& HitAsObservable() const { return _hitEvent; }  // what has hit

protected:
    void OnTriggerStay(const Touch& touch) override;

private:
    struct AttackerSet {
        Ref<engine::Collider> Collider;
        float Interval = 0;
        double Next = 0;      // when it may hit again
        double LastSeen = 0;  // within the object
    };
    AttackerSet* Find(const Ref<Collider>& attack);

    std::vector<AttackerSet> _hitterList;
    Subject<Ref<Collider>> _hitEvent;
};

}
