#pragma once

#include "engine/animation/tween.h"
#include "framework/app/behaviour.h"

namespace Orvane {

// Turns its object like a wheel of eight sections, and leaves the wanted one under the pointer at the top. Where it is
// to stop is known before: the wheel first comes to rest near it, as if by chance, and then settles.
class RouletteSpinner : public BrindleBehaviour {
public:
    static constexpr int SectionDegree = 45;
    static constexpr float SpinTime = 5;

    void StartRoulette(int slot);  // 1 to 8, clockwise from the top; a wheel that turns is brought to its end instead
    void Skip();                   // to the end at once
    void ResetRoulette();          // to the beginning, without telling anybody
    Stream<Unit> OnComplete() const { return _completeSubject; }
    float Angle() const { return _angle; }

protected:
    void OnUpdate() override;

private:
    enum class Phase { Idle, Spinning, Settling };

    void TurnTo(float angle);
    void Stop();

    Phase _phase = Phase::Idle;
    float _angle = 0;  // degrees, against the clock
    float _targetRotation = 0;
    Ptr<Tween> _tweener;
    Subject<Unit> _completeSubject;
};

}
