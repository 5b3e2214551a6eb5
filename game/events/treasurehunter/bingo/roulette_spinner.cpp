/*
 * Turns the wheel in two phases: a tween spins it to a random place near the target, then OnUpdate
 * eases it onto the target. Both ends, the settled and the skipped one, are told through
 * _completeSubject.
 */
#include "game/events/treasurehunter/bingo/roulette_spinner.h"

#include <cmath>

#include "engine/core/random.h"
#include "engine/rx/time.h"

namespace Orvane {

FIELDS(RouletteSpinner)

namespace {

constexpr float fullRotation = 360;
constexpr float turns = 10;
constexpr float closeEnough = 0.5f;
constexpr float leftAfterFrame = 0.8f;  // of the way, on a device of 60 frames in a second; others come out the same

}

void RouletteSpinner::TurnTo(float angle)
{
    _angle = angle;
    Self().place.rotation = Quaternion::Euler(0, 0, angle);
}

void RouletteSpinner::Stop()
{
    if (const auto tween = std::exchange(_tweener, {})) tween->Kill();
    _phase = Phase::Idle;
}

void RouletteSpinner::ResetRoulette()
{
    Stop();
    TurnTo(0);
}

void RouletteSpinner::Skip()
{
    Stop();
    TurnTo(_targetRotation);
    _completeSubject.OnNext();
}

void RouletteSpinner::StartRoulette(int slot)
{
    if (_phase != Phase::Idle) return Skip();
    _targetRotation = static_cast<float>((slot - 1) * SectionDegree);
    // For slot 3 the target is 90, and the tween ends up to 45 degrees to either side of it, less
    // ten turns.
    const float rest = _targetRotation + SharedRandom().Range(-1.0f, 1.0f) * SectionDegree;
    _phase = Phase::Spinning;
    _tweener =
        Count<float>(this, _angle, rest - turns * fullRotation, SpinTime, [this](float angle) { TurnTo(angle); });
    _tweener->SetEase(Ease::InOutCubic)->OnComplete([this] {
        _phase = Phase::Settling;
        // From -3490 with target 90 the remainder is 20, so the wheel settles from 110 and doesn't
        // unwind ten turns.
        TurnTo(_targetRotation + std::remainder(_angle - _targetRotation, fullRotation));  // the short way
    });
}

void RouletteSpinner::OnUpdate()
{
    if (_phase != Phase::Settling) return;
    const float way = _angle - _targetRotation;
    if (std::abs(way) <= closeEnough) {
        // Idle before telling, or a listener that starts the next spin would skip it.
        Stop();
        return _completeSubject.OnNext();
    }
    TurnTo(_targetRotation + way * std::pow(leftAfterFrame, Time().delta * 60));
}

}
